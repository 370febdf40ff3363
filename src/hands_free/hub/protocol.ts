import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import type { LiveTranslateSpeechConfig } from "../handsFreeSettings";
import type { Culture, TargetGender } from "#/services/records";
import type { HandsFreeSessionStatus } from "../conversationState";

// What the app and the hands-free hub send each other.
//
// The app streams all that people say, and the hub makes turns of it: "recognizing" events while somebody speaks, a
// finished turn with its translation, and, with autoplay on, a request to speak that. The app answers each request:
// started when it can be heard, then completed or failed.
//
// Hubs differ, and the app counts on little:
// - The hub hears whatever reaches it, in every state. A state is for the screen; only "listening" matters, because
//   then no further translation is to be spoken. It may come late or never.
// - It ends a sentence at a pause, by its meaning or by its length. Some send no text before the last one, and the
//   last one may take seconds, come again corrected, or never come.
// - Several turns may be finished before the first is to be spoken. Each may be asked for, once, in any order.
// - It may refuse a playback that it has asked for. Then it is over, and nothing went wrong.
// - Events carry one rising sequence. Ids of turns and voices hold for one session of the hub: a new line brings a new
//   session, which knows nothing of the sentence that the old one was cut in. The app may learn of the cut only after
//   half a minute.
// - No text tells which sound it belongs to.
// - Whatever it leaves out may be missing or null.

export interface HandsFreeStartSessionRequest extends LiveTranslateSpeechConfig {
  /** Both sides, the staff first. */
  languageCodes: Culture[];
  translationLanguageCodes: string[];
  clientSessionId: string;
  recognizerMode: HandsFreeRecognizerMode;
  preferredTargetVariant: TargetGender;
  autoplayEnabled: boolean;
  /** The app can speak a translation itself. */
  clientAudioSynthesisEnabled: true;
}

export interface HandsFreeSetAutoplayRequest {
  autoplayEnabled: boolean;
  clientSessionId: string;
  requestId: string;
  clientSequence: number;
}

export interface HandsFreePlaybackAck {
  turnId: string;
  audioId: string;
  /** Why nothing was played, or not to its end. */
  reason?: string;
}

type Maybe<T> = T | null;

/** Where an event stands among the others. */
export interface EventPosition {
  sessionId?: Maybe<string>;
  /** Only ever compared. */
  streamId?: Maybe<string | number>;
  sequence?: Maybe<number>;
  recognitionGeneration?: Maybe<number>;
  autoplayRevision?: Maybe<number>;
  offsetInTicks?: Maybe<number>;
  durationInTicks?: Maybe<number>;
  clientSessionId?: Maybe<string>;
}

interface Spoken extends EventPosition {
  languageCode?: Maybe<Culture>;
  /** Counts where no other language was settled on. */
  detectedLanguageCode?: Maybe<Culture>;
  recognizerMode?: Maybe<string>;
  /** A voice. "unknown" means none. */
  speakerId?: Maybe<string>;
}

/** Speech in progress: all of it so far. */
export interface HandsFreeRecognitionPayload extends Spoken {
  text?: Maybe<string>;
  translations?: Maybe<Record<string, string>>;
}

export interface HandsFreeTurnFinalizedPayload extends Spoken {
  turnId?: Maybe<string>;
  sourceText?: Maybe<string>;
  translatedText?: Maybe<string>;
  speaker?: Maybe<string>;
  translationMethod?: Maybe<"verified" | "machine">;
  sourceCultureCode?: Maybe<Culture>;
  targetCultureCode?: Maybe<Culture>;
}

/** The sound that comes with a request. */
export interface HandsFreeReplayAudio {
  audioBase64?: Maybe<string>;
  audioUrl?: Maybe<string>;
  audioContentType?: Maybe<string>;
}

/** The app is to speak the translation itself. */
export const CLIENT_TTS_REQUIRED_AUDIO_SOURCE = "client_tts_required";

export interface HandsFreePlaybackRequestedPayload extends EventPosition, HandsFreeReplayAudio {
  turnId?: Maybe<string>;
  audioId?: Maybe<string>;
  audioSource?: Maybe<string>;
}

export interface HandsFreeStateChangedPayload {
  state?: Maybe<HandsFreeSessionStatus | "stopped">;
  reason?: Maybe<string>;
  autoplayRevision?: Maybe<number>;
}
