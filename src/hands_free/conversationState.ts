import type { LiveTranslateTextSegment } from "#/live_translate/box/LiveTranslateTextSegmentText";
import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import type { SpeakerColorVariant } from "#/live_translate/look/bubblePalettes";
import type { GeneratedAudioStatus } from "#/live_translate/speech/StreamingTtsRequest";
import type { Culture } from "#/services/records";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import type { Watchable } from "#/platform/Watched";

/** "listening" to "playing" come from the backend. */
export type HandsFreeSessionStatus =
  | "idle"
  | "starting"
  | "listening"
  | "recognizing"
  | "finalizing"
  | "resolving_turn"
  | "synthesizing"
  | "waiting_for_playback"
  | "playing"
  | "error"
  | "stopping";

/** What the screen tells the user. "listening" only while every word reaches the hub. */
export type ConversationActivity =
  | "off"
  | "starting"
  | "listening"
  | "thinking"
  | "speaking"
  | "stopping";

/**
 * "preview": the sentence is still being said. "brokenOff": perhaps only half a sentence, which may mean the opposite,
 * so it is translated only on request. "translating", "failed" and "brokenOff" have no translation.
 */
export type BubbleState = "preview" | "finalized" | "translating" | "failed" | "brokenOff";

/** One bubble. Stays the same object until something in it changes, and keeps its id from the first word on. */
export interface ShownTurn {
  id: string;
  bubbleState: BubbleState;
  speaker: LiveTranslateRole | "unknown";
  speakerColorVariant: SpeakerColorVariant;
  sourceText: string;
  sourceSegments: readonly LiveTranslateTextSegment[];
  /** The language of the source text. */
  languageCode?: Culture;
  /** Empty while there is none. */
  translatedText: string;
  translatedSegments: readonly LiveTranslateTextSegment[];
  translatedSpeechCultureCode?: Culture;
  /** The whole translation consists of verified phrases. */
  usesVerifiedTranslation: boolean;
  /** There is machine translation between the two languages. */
  canTranslate: boolean;
  canReplay: boolean;
  canDiscard: boolean;
}

export interface ConversationState {
  activity: ConversationActivity;
  /** Both languages are there and the organization allows it. Otherwise the button starts nothing. */
  isAvailable: boolean;
  /** A conversation starts or runs: the button ends it, and the text boxes are hidden. */
  isActive: boolean;
  /** Oldest first. */
  turns: readonly ShownTurn[];
  /** The bubble that is being discarded. Meanwhile no other one can be discarded or replayed. */
  discardingTurnId?: string;
  /** The bubble whose translation is being spoken or prepared. */
  playback?: { turnId: string; status: Exclude<GeneratedAudioStatus, "idle"> };
  /** The notice is shown that asks the speaker to repeat a sentence. */
  hasMissedAnswer: boolean;
  /** A translation was spoken since the screen opened, so the app may ask for a review when the user leaves. */
  hasSpoken: boolean;
}

/** The backend may add reasons of its own. */
export type HandsFreeStopReason =
  | "stop_pressed"
  | "done_pressed"
  | "mode_switch_hands_on"
  | "screen_blur"
  | "manual_input_navigation"
  | "source_selector"
  | "target_selector"
  | "app_state_inactive"
  | "languages_unavailable"
  | "organization_changed"
  | "permission_denied"
  | "initial_silence_timeout"
  | "hub_connect_failed"
  | "session_start_failed"
  | "recording_start_error"
  | "recording_interrupted"
  | "audio_stream_failed"
  | "max_session_duration_reached"
  | "hub_reconnect_failed"
  | "hub_reconnect_session_failed"
  | "backend_stopped"
  | "backend_error"
  | "automatic_playback_listening_suppression_failed"
  | "automatic_playback_listening_resume_failed"
  | (string & {});

/** What the screens use of a conversation. No promise here rejects. */
export interface ConversationControls {
  readonly state: Watchable<ConversationState>;
  /** The microphone's loudness, 0 while it is muted. Separate from `state`, since it changes all the time. */
  readonly amplitude: Watchable<number>;

  /** To be called when a screen opens. Returns a function that ends the conversation and drops its bubbles. */
  open(options: { recognizerMode: HandsFreeRecognizerMode }): () => void;
  /**
   * To be called only after a press in the app. Shows an explanation the first time, asks for the microphone, and waits
   * for the end of the previous conversation. Gives whether the microphone is open.
   */
  start(): Promise<boolean>;
  /** For the stop button. The last sentence is still translated. */
  stop(): Promise<void>;
  /** To be called before another screen covers or replaces this one. The bubbles stay. */
  leave(reason: HandsFreeStopReason): Promise<void>;
  /** For "Done", which leaves at once: the last cue and the clean-up go on. */
  finish(): void;

  /** Shows, translates, logs and, with autoplay on, speaks a typed text. */
  submitText(text: string, role: LiveTranslateRole): Promise<void>;
  /** Another try for a "failed" bubble. */
  retryTranslation(turnId: string): Promise<void>;
  /** Speaks a bubble again, or ends its speech. */
  replay(turnId: string): Promise<void>;
  discard(turnId: string): Promise<void>;
}
