import { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import { LiveTranslateResponseSpeed } from "#/state/settingsState";
import { normalizeLiveTranslateResponseSpeed } from "#/state/settingsSection";

export const DEFAULT_HANDS_FREE_RECOGNIZER_MODE = HandsFreeRecognizerMode.ConversationTranscriber;

const isHandsFreeRecognizerMode = (value: unknown): value is HandsFreeRecognizerMode =>
  Object.values(HandsFreeRecognizerMode).some((mode) => mode === value);

export const resolveHandsFreeRecognizerMode = (value: unknown): HandsFreeRecognizerMode =>
  isHandsFreeRecognizerMode(value) ? value : DEFAULT_HANDS_FREE_RECOGNIZER_MODE;

/** Sent as it is when a conversation starts. */
export interface LiveTranslateSpeechConfig {
  languageIdMode: "continuous";
  segmentationStrategy: "default" | "semantic";
  segmentationSilenceTimeoutMs: number;
  safeToPlayQuietWindowMs: number;
}

function speechConfig(
  silenceMs: number,
  segmentationStrategy: LiveTranslateSpeechConfig["segmentationStrategy"] = "default",
): LiveTranslateSpeechConfig {
  return {
    languageIdMode: "continuous",
    segmentationStrategy,
    segmentationSilenceTimeoutMs: silenceMs,
    safeToPlayQuietWindowMs: silenceMs,
  };
}

const speechConfigs: Record<LiveTranslateResponseSpeed, LiveTranslateSpeechConfig> = {
  [LiveTranslateResponseSpeed.Faster]: speechConfig(300),
  [LiveTranslateResponseSpeed.Balanced]: speechConfig(650, "semantic"),
  [LiveTranslateResponseSpeed.MoreComplete]: speechConfig(950),
};

export const getLiveTranslateSpeechConfig = (speed: unknown): LiveTranslateSpeechConfig =>
  speechConfigs[normalizeLiveTranslateResponseSpeed(speed)];

/** A conversation without any speech ends after this time. */
export const LIVE_TRANSLATE_INITIAL_SILENCE_TIMEOUT_MS = 10_000;
