import type { AvailabilityResult } from "#/offline/contract/availability";
import type { InteractionPhase } from "#/offline/contract/interaction";
import type {
  ExecutionMode,
  LabSessionSettings,
  LinguisticInputType,
  SideIndex,
} from "#/offline/contract/labSettings";
import type { PipelineRequest } from "#/offline/contract/pipeline";
import type { Watchable } from "#/platform/Watched";
import type { ConversationSegment } from "./segments/ConversationSegment";

/** What the lab's screens show. Each change is a new record. */
export interface OrchestratorState {
  /** An interaction is running. */
  active: boolean;
  /** The running turn is ended by hand. */
  manualTurn: boolean;
  phase: InteractionPhase;
  /** In the order of the conversation. */
  segments: ConversationSegment[];
  /** A typed text waits for the user to say which side's language it is in. */
  textLanguageSelectionRequired: boolean;
  /** The side whose microphone button was pressed, during its turn. */
  recordingSide?: SideIndex;
  /** Of the current or last interaction. */
  input?: LinguisticInputType;
  /** After `remainingMs` more of silence the turn ends. */
  turnSilence?: { remainingMs: number; timeoutMs: number };
  /** A sentence was heard only by half, or never got its text, and has to be said again. */
  hasMissedSomebody: boolean;
  /** Nothing has come from the backend for a while, and may still come. */
  isLineSlow: boolean;
  /** A code that has a text for the user, or the text itself. Stays until the next start or replay. */
  error?: string;
}

export const initialState: OrchestratorState = {
  active: false,
  manualTurn: false,
  phase: "idle",
  segments: [],
  textLanguageSelectionRequired: false,
  hasMissedSomebody: false,
  isLineSlow: false,
};

export interface StartOptions {
  /** A typed turn. Without it somebody speaks. */
  text?: string;
  /** Only this side speaks, and ends the turn by hand. */
  sourceSide?: SideIndex;
  /** "online" when not given. */
  executionMode?: ExecutionMode;
}

export interface ReplayOptions {
  /** Speak what was said in place of its translation. */
  playSource: boolean;
  settings: LabSessionSettings;
  executionMode?: ExecutionMode;
  /** Asked before speech in a language (a culture code) is made anew. */
  confirmLanguage?: (language: string) => Promise<boolean>;
}

/** The commands that the lab's screens use. None of them rejects: errors are in the state. */
export interface OrchestratorCommands {
  readonly state: Watchable<OrchestratorState>;
  checkAvailability(request: PipelineRequest): Promise<AvailabilityResult>;
  /** Does nothing while an interaction is active. */
  start(settings: LabSessionSettings, options?: StartOptions): Promise<void>;
  startManualSpeechTurn(
    settings: LabSessionSettings,
    sourceSide: SideIndex,
    executionMode?: ExecutionMode,
  ): Promise<void>;
  /** Ends the current turn. Completes when it is translated and played. */
  finishTurn(): Promise<void>;
  /** `text` if it was changed since it was submitted. */
  chooseTextLanguage(side: SideIndex, text?: string): Promise<void>;
  /** Plays the segment's bubble. */
  replay(segment: ConversationSegment, options: ReplayOptions): Promise<void>;
  interruptPlayback(): void;
  /**
   * The "End session" button. A dictation is written down to its last word first, unless the button is pressed
   * again; all else stops at once. The stop cue is heard when somebody was listened to.
   */
  endSession(): Promise<void>;
  /** Ends everything at once. The state shows this as soon as the call returns. */
  stop(): Promise<void>;
  /** Does nothing while an interaction is active. */
  clearHistory(): void;
  dispose(): Promise<void>;
}
