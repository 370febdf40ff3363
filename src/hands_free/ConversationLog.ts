import { AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogTypes";
import type { Culture } from "#/services/records";
import type { TranslationMethod } from "#/session_log/sessionLogEntries";
import type { LiveTranslateResponseSpeed } from "#/state/settingsState";
import type { HandsFreeStopReason } from "./conversationState";
import type { Speaker } from "./turns/speakers";
import type { HandsFreeConversationTurn, TurnPart } from "./turns/turns";

interface Description {
  sourceLanguage: Culture;
  targetLanguage: Culture;
  autoplayEnabled: boolean;
  segmentationProfile: LiveTranslateResponseSpeed;
}

interface RunningConversation {
  description: Description;
  startedAt: number;
  turnCount: number;
  verifiedTranslationsCount: number;
  speakers: Set<Speaker>;
}

type Log = (event: string, details: Record<string, unknown>) => void;

const endings: Record<string, string> = {
  stop_pressed: "stopButton",
  app_state_inactive: "app_background",
  hub_connect_failed: "connection_lost",
  hub_reconnect_session_failed: "connection_lost",
  connection_lost: "connection_lost",
  backend_stopped: "connection_lost",
  permission_denied: "error",
  session_start_failed: "error",
  recording_start_error: "error",
  recording_interrupted: "error",
  audio_stream_failed: "error",
  initial_silence_timeout: "error",
  languages_unavailable: "error",
  backend_error: "error",
  max_session_duration_reached: "error",
};

const resolveHandsFreeAmplitudeEndedBy = (reason: HandsFreeStopReason): string =>
  endings[reason] ?? "donePress";

/** Counts the shown segments of a bubble, and the verified ones among them. */
function getHandsFreeVerificationSegmentCounts({ parts }: HandsFreeConversationTurn) {
  const translated = parts.flatMap((part) => part.translatedSegments);
  const pieces = translated.length > 0 ? translated : parts.flatMap((part) => part.sourceSegments);
  return {
    totalSegmentCount: pieces.length,
    verifiedSegmentCount: pieces.filter(({ verified }) => verified).length,
  };
}

/** Reports conversations to analytics, without any text. */
export class ConversationLog {
  #current?: RunningConversation;
  readonly #reportedBubbles = new Set<string>();

  constructor(
    private readonly log: Log,
    private readonly now: () => number,
  ) {}

  /** Returns a function that reports the end. The next conversation may have begun by then. */
  start(description: Description): (reason: HandsFreeStopReason) => void {
    this.#reportedBubbles.clear();
    const conversation = {
      description,
      startedAt: this.now(),
      turnCount: 0,
      verifiedTranslationsCount: 0,
      speakers: new Set<Speaker>(),
    };
    this.#current = conversation;
    this.log(AmplitudeLogTypes.LIVE_TRANSLATE_HANDS_FREE_STARTED, { ...description });
    return (reason) => this.#end(conversation, reason);
  }

  #end(conversation: RunningConversation, reason: HandsFreeStopReason): void {
    const { description, startedAt, turnCount, verifiedTranslationsCount, speakers } = conversation;
    if (this.#current === conversation) this.#current = undefined;
    this.log(AmplitudeLogTypes.LIVE_TRANSLATE_HANDS_FREE_ENDED, {
      ...description,
      durationMs: this.now() - startedAt,
      turnCount,
      verifiedTranslationsCount,
      endedBy: resolveHandsFreeAmplitudeEndedBy(reason),
      speakerCount: speakers.size,
    });
  }

  countSpeaker(speaker: Speaker): void {
    if (speaker !== "unknown") this.#current?.speakers.add(speaker);
  }

  countTurn(
    { sourceText, translatedText }: TurnPart,
    cultures: { from: Culture; into: Culture },
    translationMethod: TranslationMethod,
  ): void {
    if (this.#current) {
      this.#current.turnCount += 1;
      if (translationMethod === "verified") this.#current.verifiedTranslationsCount += 1;
    }
    if (!sourceText || !translatedText) return;
    this.log(AmplitudeLogTypes.LIVE_TRANSLATE_TRANSLATION_MADE, {
      sourceCultureCode: cultures.from,
      targetCultureCode: cultures.into,
      amountOfCharacters: sourceText.length,
      liveTranslateMode: "handsFree",
      translatedTextLength: translatedText.length,
      translationMethod,
    });
  }

  /** Reports a bubble with verified segments, once. Without a method, the segments determine it. */
  reportVerified(
    turn: HandsFreeConversationTurn,
    cultures: { from: Culture; into: Culture },
    translationMethod?: TranslationMethod,
  ): void {
    const counts = getHandsFreeVerificationSegmentCounts(turn);
    if (counts.verifiedSegmentCount === 0 || this.#reportedBubbles.has(turn.id)) return;
    this.#reportedBubbles.add(turn.id);
    const isWhole = counts.verifiedSegmentCount === counts.totalSegmentCount;
    this.log(AmplitudeLogTypes.LIVE_TRANSLATE_HANDS_FREE_VERIFICATION, {
      ...counts,
      scope: "bubble",
      // The hub's id of the turn.
      turnId: turn.parts[0]?.backendTurnId,
      recognizerMode: turn.recognizerMode,
      speaker: turn.speaker,
      speakerId: turn.speakerId ?? "none",
      verificationStatus: isWhole ? "complete" : "partial",
      sourceCultureCode: cultures.from,
      targetCultureCode: cultures.into,
      translationMethod: translationMethod ?? (isWhole ? "verified" : "machine"),
    });
  }
}
