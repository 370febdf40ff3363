/*
 * Keeps English wording in a table keyed by app text keys, together with the type of its keys and
 * a guard that recognises them. Failure codes and text keys share one namespace: ModelStore throws
 * errors whose message is a code such as "offline_storageFull", and that same string is a key
 * here. A code therefore travels as plain text until the guard accepts it, and can then be looked
 * up like any label. Renaming a key means renaming the code where it is thrown as well. Names
 * between percent signs, such as %count%, are placeholders that the caller supplies values for by
 * the same name.
 */
import type { AppTextKey } from "#/texts/AppTextKey";

/** The lab's built-in texts, for keys that the backend doesn't deliver. A failure is only named if its code is here. */
export const offlineEnglish = {
  // Kinds of models
  offline_voiceActivityDetector: "Voice Activity Detector",
  offline_diarizer: "Diarizer",
  offline_transcriber: "Transcriber",
  offline_translator: "Translator",
  offline_synthesizer: "Synthesizer",

  // Offline language support badge
  offline_speechOutputSupported: "Offline speech output supported",
  offline_speechOutputUnsupported: "Offline speech output not supported",
  offline_speechInputSupported: "Offline speech input supported",
  offline_speechInputUnsupported: "Offline speech input not supported",
  offline_textTranslationSupported: "Offline text translation supported",
  offline_textTranslationUnsupported: "Offline text translation not supported",

  // Lab settings screen
  linguisticLab_modelsAndRuntime: "Models and runtime",
  linguisticLab_statisticsAndDiagnostics: "Statistics and diagnostics",
  linguisticLab_turnTaking: "Turn-taking",
  linguisticLab_conversationDisplay: "Conversation display",
  linguisticLab_showModelPreparation: "Show model preparation status",
  linguisticLab_modelPreparationDescription:
    "Show model loading states and the Core ML/LiteRT planned or configured devices and memory panel below the language pickers, plus model states in Offline models. Models continue preparing when hidden. Bubble statistics remain controlled by Show runtime statistics.",
  linguisticLab_showRuntimeStats: "Show runtime statistics",
  linguisticLab_runtimeStatsDescription:
    "Show planned or configured CPU, GPU and ANE devices and app memory below the language pickers and in conversation bubbles. These are not hardware utilization measurements. Turning this off stops runtime-statistics sampling.",
  linguisticLab_showLatency: "Show latency per bubble",
  linguisticLab_latencyDescription:
    "Models load when the Lab tab opens and stay loaded until you leave it or change the models. ASR work accumulates processing time across the speech turn, excluding recording and queue waits. Preparation waits are separate; first use may still specialize a graph. TTS excludes playback. Grouped bubbles show the maximum at each step.",
  linguisticLab_showResourceUsage: "Show resource usage",
  linguisticLab_resourceUsageDescription:
    "Show live app CPU usage, app memory below the Lab text field. CPU usage is a percentage of all logical processors.",
  linguisticLab_pinchToZoomHint:
    "Spread two fingers on a bubble to make the text larger. Pinch them together to make it smaller.",
  linguisticLab_speechLanguageUncertain:
    "Language could not be identified. This segment was not translated or spoken.",
  linguisticLab_showTurnSilenceCountdown: "Show turn-silence countdown",
  linguisticLab_turnSilenceCountdownDescription:
    "Show the countdown during pauses before your turn is considered finished.",
  linguisticLab_excludeNoiseFromTurnSilence: "Exclude noise from turn silence",
  linguisticLab_excludeNoiseFromTurnSilenceDescription:
    "Use on-device speech detection so background noise does not reset the turn-silence countdown. Nearby speech may still count. Works online and offline with the included model. Applies to automatic turns in your next session.",
  linguisticLab_showAudioLoadingIndicators: "Show audio loading indicators",
  linguisticLab_audioLoadingIndicatorsDescription:
    "Show audio loading indicators in conversation bubbles.",
  linguisticLab_showSpeakerLabels: "Show speaker labels",
  linguisticLab_speakerLabelsDescription:
    "Show speaker labels and typed-input labels in conversation bubbles.",

  // Model preparation panel
  offline_modelPreparation: "Model preparation · %runtime%",
  offline_modelLoading: "Loading…",
  offline_modelReady: "Ready",
  offline_modelNotLoaded: "Not loaded",
  offline_noModelAvailable: "No model available",
  offline_modelStatusFailed: "Load failed",
  offline_speechActivity: "Speech activity",
  offline_speakerDiarization: "Speaker detection",
  offline_textLanguageDetection: "Language detection",
  offline_parakeetTranscriberModel: "Parakeet TDT 0.6B v3",
  offline_translation: "Translation",
  offline_speechOutput: "Speech output",

  // Runtime statistics panel
  linguisticLab_computePlan: "Planned devices",
  linguisticLab_computeUnknown: "Not reported",
  linguisticLab_computePartial: "partial",
  linguisticLab_memoryValues: "App RAM %current% · sampled app peak %peak%",
  linguisticLab_statsPending: "Waiting for runtime statistics",

  // Latency line of a conversation bubble
  linguisticLab_synthesisRuntime: "TTS: %runtime%",
  linguisticLab_firstUse: "first use",
  linguisticLab_inferenceValues: "ASR work %asr% · Translation %translation% · TTS %tts%",
  linguisticLab_preparationValues:
    "Preparation wait: ASR %asr% · Translation %translation% · TTS %tts%",

  // Resource usage line
  linguisticLab_appCpu: "App CPU",
  linguisticLab_appMemory: "App memory",
  linguisticLab_resourceUnavailable: "Unavailable",

  // Lab screen and conversation
  offline_modelProgress: "Loading models · %ready%/%total%",
  offline_modelProgressFailed: "Load failed · %ready%/%total% models ready",
  offline_retryModelLoading: "Retry loading models",
  linguisticLab_endSession: "End session",
  offline_mode: "Offline mode",
  offline_onlineMode: "Online mode",
  offline_unsupportedLanguages: "%model% does not support: %languages%.",
  offline_disableSpeechOutput: "Turn speech output off",
  linguisticLab_speechLanguageNotSelected:
    "You seem to be using %language%. Please select that language in the language pickers to be able to translate.",

  // Model management screen
  offline_modelsTitle: "Offline models",
  offline_devicePerformance:
    "GPU acceleration is used where supported. Older devices may transcribe slowly. Turning off speech output reduces device load.",
  offline_builtInLanguageDetection:
    "Text-language detection is built in. No model download is needed.",
  offline_translationTask: "Translation",
  offline_speechInput: "Speech input",
  offline_typedInput: "Typed input",
  offline_languages: "Languages: %languages%",
  offline_allLanguages: "Language independent",
  offline_publisher: "Publisher and access instructions",
  accessibility_close: "Close",
  offline_download: "Download",
  offline_remove: "Remove",
  offline_cancel: "Cancel download",
  offline_retry: "Retry download",
  offline_installed: "Installed",
  offline_bundled: "Included with the app",
  offline_missing: "Not installed",
  offline_downloading: "Downloading",
  offline_failed: "Download failed",
  offline_cancelled: "Download cancelled",
  offline_modelInUse: "This model is still in use. Wait for it to be released before removing it.",
  offline_downloadMissingModels: "Download missing models (%count%)",
  offline_cancelDownloads: "Cancel batch download",
  offline_downloadBatchProgress: "Models processed: %completed%/%total%",
  offline_downloadBatchFailures: "%count% model downloads failed. Retry the missing models.",

  // Failures and missing requirements
  offline_unavailable: "Offline processing is unavailable for this workflow.",
  offline_modelsRequired: "Download the following models to use this workflow offline:",
  offline_languageUnsupported:
    "This offline model does not support the selected languages. Choose another model or languages. Speech output can be turned off when synthesis is unavailable.",
  offline_runtimeUnavailable: "Offline inference is unavailable on this device or app build.",
  offline_requiresIOS18: "Offline processing requires iOS 18 or later.",
  offline_modelIncompatible: "The selected model is incompatible with this device or runtime.",
  offline_tokenizerFailed:
    "The model tokenizer could not process this input. Verify the model files.",
  offline_inputTooLarge: "The input exceeds the selected model’s limits. Try a shorter segment.",
  offline_outputTooLarge: "The selected model reached its output limit. Try a shorter segment.",
  offline_modelLoadFailed:
    "This device could not load the selected model. Check free memory and try again.",
  offline_processingFailed:
    "On-device processing failed. Stop and try again. Your conversation has been retained.",
  offline_processingTooSlow:
    "This phone could not keep up with on-device processing. Stop and try again with speech output off.",
  offline_downloadFailed:
    "The download failed. Check connectivity and retry; supported partial downloads will resume.",
  offline_accessRequired: "Access to this model download was denied. Contact support for help.",
  offline_integrityFailed: "Model files are incomplete or damaged. Download the model again.",
  offline_storageFull: "There is not enough free storage to download and verify this model.",
} as const satisfies Partial<Record<AppTextKey, string>>;

/**
 * Derived from the table, so adding an entry widens the type and removing one makes the code that
 * still names it fail to compile. This depends on the table being checked with `satisfies` instead
 * of being annotated: with an annotation of Partial<Record<AppTextKey, string>>, `keyof` would
 * give all app text keys, and a lookup could be undefined. As it stands, indexing the table with
 * such a key has a string type, which is what lets useOfflineText fall back to it without a
 * further check.
 */
export type OfflineTextKey = keyof typeof offlineEnglish;

/**
 * Narrows a code to a key, so that it can be passed on without a cast. Undefined is accepted as
 * input because a status has an error only after a failure. "offline_integrityFailed" gives true;
 * "offline_modelUnavailable", which ModelStore throws for an unknown id, has no entry and gives
 * false, as does the message of some unrelated exception. `Object.hasOwn` matters here: with `in`,
 * an inherited name such as "toString" would pass, and the lookup would return a function. The
 * guard tests for any key of the table, not just for failures, so a label's key such as
 * "offline_download" passes too.
 */
export const hasOfflineText = (code: string | undefined): code is OfflineTextKey =>
  code !== undefined && Object.hasOwn(offlineEnglish, code);
