import { ScriptedConversation } from "#/hands_free/ScriptedConversation";
import { NativeAudioIO } from "#/lab/audio/NativeAudioIO";
import { LinguisticOrchestrator } from "#/lab/LinguisticOrchestrator";
import { OnlinePipelineExecutor } from "#/lab/online/OnlinePipelineExecutor";
import { SpeechPlaybackQueue } from "#/lab/speech/SpeechPlaybackQueue";
import { AudioRecorderController } from "#/live_translate/microphone/AudioRecorderController";
import { LiveTranscription } from "#/live_translate/microphone/LiveTranscription";
import { LiveTranscriptionHubConnectionController } from "#/live_translate/microphone/liveTranscriptionHub";
import { SpeechInput } from "#/live_translate/microphone/SpeechInput";
import type { LabSessionSettings, SideIndex } from "#/offline/contract/labSettings";
import { createAudioOwnership } from "#/platform/audioSession/audioSession";
import { ConversationDevice } from "#/platform/conversationAudio/ConversationDevice";
import { PcmStreams } from "#/platform/conversationAudio/PcmStreams";
import { base64ToUint8Array } from "#/platform/pcm/base64";
import { wait } from "#/platform/scheduling/wait";
import type { Answer } from "#/services/askBackend";
import { DEFAULT_TURN_SILENCE_TIMEOUT_MS } from "#/state/settingsSection";
import { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import { labSettings } from "#/testing/labPipeline";
import { ScriptedRecognizer } from "#/testing/ScriptedRecognizer";
import { connectHandsFree, connectLinguistics, connectTranscription } from "./hubs";
import type { Ward, Way } from "./Ward";

/** The silence that ends a sentence with the setting "more complete". */
const QUIET_MS = 950;

const deviceOf = ({ microphone, room }: Ward) =>
  new ConversationDevice({ ...room, capture: microphone });

export function handsFree(ward: Ward): Way {
  const scripted = new ScriptedConversation({
    room: ward.room,
    microphone: ward.microphone,
    connect: () => connectHandsFree(ward),
  });
  const { conversation, log } = scripted;
  const shown = () => conversation.state.get();
  return {
    speaks: true,
    // The hub ends a sentence after the silence that the app has set, and requests the playback after another one.
    pauseMs: ward.habits.finalMs + (ward.habits.lagMs ?? 0) + 2 * QUIET_MS,
    start: () => {
      scripted.settings.responseSpeed = "moreComplete";
      conversation.open({ recognizerMode: HandsFreeRecognizerMode.ConversationTranscriber });
      return conversation.start();
    },
    // The last texts arrive after it.
    stop: () => conversation.stop().then(() => wait(7000)),
    isListening: () => shown().activity !== "speaking",
    isAsking: () => shown().hasMissedAnswer,
    countNotices: () =>
      scripted.told.length +
      shown().turns.filter(({ bubbleState }) => bubbleState === "brokenOff").length,
    getTexts: () => log.map(({ sourceText }) => sourceText),
    replay: () => conversation.replay(shown().turns[0]?.id ?? ""),
    discard: () => conversation.discard(shown().turns.at(-1)?.id ?? ""),
  };
}

/** Taking turns, and dictation: the speech between two presses, and its text. */
export function press(ward: Ward): Way {
  const { room, line, habits, microphone } = ward;
  const hub = new LiveTranscriptionHubConnectionController(async () => connectTranscription(ward));
  const createSession = createAudioOwnership();
  const texts: string[] = [];
  let notices = 0;
  const notice = () => void (notices += 1);
  const device = deviceOf(ward);
  const cue = () => void device.playResumeListeningCue({ preserveCapture: true });
  const transcribeRecording = async (wav: string): Promise<Answer<string>> => {
    const written: string[] = [];
    const recognizing = { pauseMs: 500, mostWords: habits.clauseWords };
    const recognizer = new ScriptedRecognizer(room, recognizing, ({ text, isFinal }) => {
      if (isFinal) written.push(text);
    });
    recognizer.hear(base64ToUint8Array(wav).subarray(44));
    recognizer.finish();
    await line.whenOpen();
    await wait(500);
    const words = "Speech service error: InitialSilenceTimeout";
    if (written.length > 0) return { ok: true, value: written.join(" ") };
    return { ok: false, why: "refused", status: 400, words };
  };
  const input = new SpeechInput({
    createRecorder: () => new AudioRecorderController(microphone, createSession),
    createTranscription: (options) =>
      new LiveTranscription(hub, { ...options, transcribeRecording }),
    isOnline: async () => true,
    playStartCue: cue,
    isCueHeard: () => room.voice.getEcho() > 0,
    playStopCue: cue,
    tellSilence: notice,
    tellRefusal: notice,
    tellFailure: notice,
    offerAnotherTry: async () => {
      notice();
      return false;
    },
  });
  const isIn = (phase: string) => () => input.state.get().phase === phase;
  return {
    isTurn: true,
    speaks: false,
    start: async () => {
      input.setParent({
        dialectCultureCode: "en-US",
        organizationId: 1,
        canRecord: true,
        longestMs: 90_000,
        longestText: 5000,
        onRequestPermissions: async () => true,
        onTextTranscribed: (text, kind) => {
          texts.push(text);
          if (kind !== "completed") notice();
        },
      });
      void input.start();
      await ward.until(isIn("recording"), 5000);
    },
    stop: () => {
      void input.stop();
      return ward.until(isIn("idle"), 20_000);
    },
    isListening: isIn("recording"),
    countNotices: () => notices,
    getTexts: () => texts,
  };
}

function lab(ward: Ward, changes: Partial<LabSessionSettings>, sourceSide?: SideIndex): Way {
  const { room } = ward;
  const silenceTimeoutMs = DEFAULT_TURN_SILENCE_TIMEOUT_MS;
  const settings = { ...labSettings(), silenceTimeoutMs, ...changes };
  const cultures = settings.languagePair.map(({ cultureCode }) => cultureCode);
  const audio = new NativeAudioIO({
    audio: deviceOf(ward),
    player: new PcmStreams(room.loudspeaker, room.voice),
    createSession: createAudioOwnership(),
    requestPermission: async () => true,
    openSpeechDetector: () => Promise.reject(new Error("There are no models here")),
  });
  const orchestrator = new LinguisticOrchestrator({
    executor: new OnlinePipelineExecutor(async () => connectLinguistics(ward, cultures)),
    audio,
    speech: new SpeechPlaybackQueue(audio),
    offlineAvailability: async () => ({ available: false, missing: [] }),
  });
  const shown = () => orchestrator.state.get();
  return {
    isTurn: settings.mode === "dictate" || sourceSide !== undefined,
    speaks: settings.automaticPlayback,
    pauseMs: settings.silenceTimeoutMs,
    endsTurns: true,
    start: async () => {
      void orchestrator.start(settings, { sourceSide });
      await ward.until(() => shown().phase === "listening", 5000);
    },
    stop: async () => {
      await orchestrator.finishTurn();
      await ward.until(() => !shown().active || shown().phase === "listening", 40_000);
      await orchestrator.endSession();
    },
    // The countdown at zero also shows that the turn is over.
    isListening: () => shown().phase === "listening" && shown().turnSilence?.remainingMs !== 0,
    isAsking: () => shown().hasMissedSomebody || !!shown().error,
    // The neighbour, who talks on when the session ends, is rightly shown as unfinished.
    countNotices: () =>
      shown().segments.filter(
        ({ speakerId, lacks, playback }) =>
          speakerId !== "Guest-3" && (lacks || playback === "failed"),
      ).length,
    getTexts: () =>
      shown().segments.flatMap(({ committed, sourceText }) => (committed ? [sourceText] : [])),
    replay: () => {
      const [first] = shown().segments;
      return first && orchestrator.replay(first, { playSource: false, settings });
    },
  };
}

export const labConversation = (ward: Ward): Way => lab(ward, {});
export const labTurn = (ward: Ward): Way => lab(ward, {}, 0);
export const labDictation = (ward: Ward): Way =>
  lab(ward, { mode: "dictate", automaticPlayback: false });
