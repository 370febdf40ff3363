import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import type { LiveTranslateSpeechConfig } from "../handsFreeSettings";
import type { Culture, TargetGender } from "#/services/records";
import type { HandsFreeSessionStatus } from "../conversationState";

// What the app and the hands-free hub send each other.
//
// The app streams the microphone's sound. The hub sends partial texts ("recognizing") while a sentence is being said,
// then a finished turn with its translation and, with autoplay on, a request to speak it. The app answers each request:
// started when the voice can be heard, then completed or failed.
//
// Hubs differ, so the app relies on little:
// - The hub recognises all sound that reaches it, in every state. The state is for the screen; only "listening"
//   matters, because no further request to speak follows. It may come late or never.
// - The hub ends a sentence at a pause, by its meaning or by its length. Some hubs send no partial texts. The final
//   text may take seconds, come again corrected, or never come.
// - Several turns may be finished before the first request to speak. Requests come once per turn, in any order.
// - The hub may withdraw a request by answering "started" with false. That is no failure.
// - All events share one rising sequence. Ids of turns and speakers are valid within one session of the hub. A new
//   connection brings a new session, which doesn't know the sentence that the lost connection interrupted. The app may
//   notice the loss only after half a minute.
// - A text doesn't say which sound it belongs to.
// - Fields without a value may be missing or null.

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

/** An event's place in the order of all events. */
export interface EventPosition {
  sessionId?: Maybe<string>;
  /** An opaque id. */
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
  /** Used if `languageCode` is missing. */
  detectedLanguageCode?: Maybe<Culture>;
  recognizerMode?: Maybe<string>;
  /** The hub's id of the speaker. "unknown" means none. */
  speakerId?: Maybe<string>;
}

/** A partial text: the whole sentence so far. */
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
