import { selectLiveTranslateAccuracyThreshold } from "#/organization/useOrganizationSettings";
import {
  requestMicrophonePermission,
  showMicrophoneProblem,
} from "#/live_translate/microphone/microphonePermission";
import { RecordAudioPermissionState } from "#/live_translate/microphone/RecordAudioPermissionState";
import { speechInputMeans } from "#/live_translate/microphone/speechInputMeans";
import { registerHandsFreeAutoplayPreferenceHandler } from "./controls/handsFreeAutoplayHandler";
import { speechTurns } from "#/live_translate/speech/streamingTts";
import { fetchExactPhraseMatch } from "#/live_translate/translation/fetchExactPhraseMatch";
import { fetchMachineTranslation } from "#/live_translate/translation/fetchMachineTranslation";
import { appState } from "#/platform/appState";
import { createAudioSession } from "#/platform/audioSession/audioSession";
import { handsFreeAudio } from "#/platform/conversationAudio";
import { showDialog } from "#/platform/dialog";
import { keepAwake } from "#/platform/keepAwake";
import { keptSounds } from "#/platform/keptSounds";
import { clock } from "#/platform/scheduling/clock";
import { buildHubConnection } from "#/services/hubs/hubConnection";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { openLog } from "#/session_log/openLog";
import {
  selectHandsFreeIntroPopupShown,
  selectSoundPlaySpeed,
  setHandsFreeIntroPopupShown,
} from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import { showNotice, textNow } from "#/texts/eventTexts";
import { alertGeneral } from "#/texts/generalAlert";
import { Conversation } from "./Conversation";
import { readConversationSettings, watchConversationSettings } from "./conversationSettings";
import type { ConversationControls, HandsFreeStopReason } from "./conversationState";
import { HandsFreeAudioAdapter } from "./HandsFreeAudioAdapter";
import { HandsFreeHubConnectionController } from "./hub/HandsFreeHub";
import type { Translating } from "./turns/verifiedClauses";

const SOUND_LIMIT_MS = 10_000;

const reconnectDelaysMs = [0, 2000, 5000, 8000];

const hub = new HandsFreeHubConnectionController((organizationId) =>
  buildHubConnection({ path: "/hubs/hands-free", reconnectDelaysMs }, organizationId),
);

const audio = new HandsFreeAudioAdapter({
  clock,
  device: handsFreeAudio,
  createSession: createAudioSession,
  speak: (request, onTryAgain) => speechTurns.speak(request, onTryAgain),
  cancelSpeech: () => speechTurns.cancel(),
  getSpeed: () => selectSoundPlaySpeed(getStore().getState()),
});

const translating: Translating = {
  async findVerified(text, from, into) {
    const { checksPhrases, organizationId, targetGender } = readConversationSettings();
    if (!checksPhrases) return undefined;
    const match = await fetchExactPhraseMatch({
      text,
      sourceCultureCode: from,
      targetCultureCode: into,
      organizationId,
    });
    const variants = match?.exactMatchedTargetLabel.variants ?? [];
    const variant = variants.find(({ type }) => type === targetGender) ?? variants[0];
    return variant?.text.trim() || undefined;
  },
  async translate(text, from, into, isClause = false) {
    const translation = await fetchMachineTranslation({
      text,
      sourceLanguage: from,
      targetLanguage: into,
      liveTranslateMode: "handsFree",
      organizationId: readConversationSettings().organizationId,
      accuracyThreshold: selectLiveTranslateAccuracyThreshold(getStore().getState()),
      logAsEvent: !isClause,
    });
    return translation?.translatedText;
  },
};

async function fetchSound(address: string) {
  const limit = new AbortController();
  const cancel = clock.after(SOUND_LIMIT_MS, () => limit.abort());
  const sound = await keptSounds.fetch(address, limit.signal).catch(() => undefined);
  cancel();
  return sound;
}

async function introduce(): Promise<void> {
  const { dispatch, getState } = getStore();
  if (selectHandsFreeIntroPopupShown(getState())) return;
  await new Promise<void>((resolve) =>
    showDialog({
      title: textNow("handsFree_introAlertTitle"),
      message: textNow("handsFree_introAlertBody"),
      buttons: [{ text: textNow("handsFree_introAlertButton"), onPress: resolve }],
    }),
  );
  dispatch(setHandsFreeIntroPopupShown(true));
}

function tellEnd(reason: HandsFreeStopReason, error?: unknown): void {
  if (reason === "initial_silence_timeout") speechInputMeans.tellSilence();
  else if (reason === "recording_start_error") speechInputMeans.tellRefusal(error);
  else if (reason === "recording_interrupted") showMicrophoneProblem("microphoneTaken");
  // After 20 minutes the cue alone tells the end, since nothing went wrong.
  else if (reason !== "max_session_duration_reached") void alertGeneral();
}

/** The app's only conversation, since there is only one microphone. */
export const handsFreeConversation: ConversationControls = new Conversation({
  clock,
  hub,
  audio,
  keptSounds,
  fetchSound,
  translating,
  appState,
  keepAwake,
  getSettings: () => readConversationSettings(),
  watchSettings: watchConversationSettings,
  answerAutoplayChange: registerHandsFreeAutoplayPreferenceHandler,
  introduce,
  askForMicrophone: async () =>
    (await requestMicrophonePermission()) === RecordAudioPermissionState.Granted,
  openLog,
  logEvent: (event, details) => void amplitudeLogger.log(event, details),
  tellEnd,
  tellMissingVoice: () => showNotice("sound_missingSoundAlertBody"),
  tellSilentTranslation: () => showNotice("genericError_withTryAgain"),
});
