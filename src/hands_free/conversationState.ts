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

/** What somebody two steps away wants to know. "listening" is said only while every word is heard. */
export type ConversationActivity =
  | "off"
  | "starting"
  | "listening"
  | "thinking"
  | "speaking"
  | "stopping";

/** "preview" still grows. "translating" and "failed" have no translation yet. */
export type BubbleState = "preview" | "finalized" | "translating" | "failed";

/** One bubble. The same object as long as nothing in it changes, and the same id from its first word on. */
export interface ShownTurn {
  id: string;
  bubbleState: BubbleState;
  speaker: LiveTranslateRole | "unknown";
  speakerColorVariant: SpeakerColorVariant;
  sourceText: string;
  sourceSegments: readonly LiveTranslateTextSegment[];
  /** The language of what was said. */
  languageCode?: Culture;
  /** Empty while there is none. */
  translatedText: string;
  translatedSegments: readonly LiveTranslateTextSegment[];
  translatedSpeechCultureCode?: Culture;
  /** All of the translation was checked by people. */
  usesVerifiedTranslation: boolean;
  /**
   * Another try for a "failed" one: by itself once the network is back, or only when somebody asks for it. Missing
   * where no machine translates between the two languages.
   */
  retry?: "automatic" | "asked";
  canReplay: boolean;
  canDiscard: boolean;
}

export interface ConversationState {
  status: HandsFreeSessionStatus;
  activity: ConversationActivity;
  /** Both languages are there and the organization allows it. Otherwise the button starts nothing. */
  isAvailable: boolean;
  /** A conversation starts or runs: the button ends it, and nobody types into the boxes. */
  isActive: boolean;
  /** Oldest first. */
  turns: readonly ShownTurn[];
  /** The bubble that is on its way out. Meanwhile no other one can be discarded or replayed. */
  discardingTurnId?: string;
  /** The bubble that is heard, or will be in a moment. */
  playback?: { turnId: string; status: Exclude<GeneratedAudioStatus, "idle"> };
  /** Somebody wasn't heard and has to say it again. */
  hasMissedAnswer: boolean;
  /** A translation was heard since the screen opened, so leaving may ask for a review. */
  hasSpoken: boolean;
  /** Why the last conversation ended, until the next one starts. It has been told where the user must know. */
  stopReason?: HandsFreeStopReason;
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
  | "listening_interruption_suppression_failed"
  | "listening_interruption_suppression_release_failed"
  | (string & {});

/** What a screen sees of a conversation, and what it may ask for. Nothing here rejects. */
export interface ConversationControls {
  readonly state: Watchable<ConversationState>;
  /** How loud it hears, 0 while it doesn't listen. Apart from the rest because it changes all the time. */
  readonly amplitude: Watchable<number>;

  /** A screen opens, with no bubbles. Gives its end, which stops everything and forgets what was said. */
  open(options: { recognizerMode: HandsFreeRecognizerMode }): () => void;
  /**
   * Only after a press in the app. Explains itself the first time, asks for the microphone, and waits for the
   * end of a former conversation. Gives whether people are now heard.
   */
  start(): Promise<boolean>;
  /** The button: what is being said is still translated. */
  stop(): Promise<void>;
  /** Before anything that lies over the screen or replaces it. The bubbles stay. */
  leave(reason: HandsFreeStopReason): Promise<void>;
  /** "Done" may leave at once: the last cue and the clean-up go on. */
  finish(): void;

  /** Shows, translates, logs and, with autoplay on, speaks what somebody has typed. */
  submitText(text: string, role: LiveTranslateRole): Promise<void>;
  /** Another try for a "failed" bubble. */
  retryTranslation(turnId: string): Promise<void>;
  /** Speaks a bubble again, or ends its speech. */
  replay(turnId: string): Promise<void>;
  discard(turnId: string): Promise<void>;
}
