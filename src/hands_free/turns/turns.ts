import type { LiveTranslateTextSegment } from "#/live_translate/box/LiveTranslateTextSegmentText";
import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import type { Culture } from "#/services/records";
import type { BubbleState } from "../conversationState";
import type { Direction, LanguageSides } from "./languageSides";
import type { Speaker, SpeakerAssignmentsByScope } from "./speakers";

/** A finished turn of the hub, or a typed text. A bubble has one or more parts. */
export interface TurnPart {
  /** The turn's unique name, mostly the hub's id. */
  backendTurnId: string;
  sourceText: string;
  translatedText: string;
  sourceSegments: readonly LiveTranslateTextSegment[];
  translatedSegments: readonly LiveTranslateTextSegment[];
  createdAt: string;
  /** The sound that the hub sent. It may be deleted by now. */
  sound?: string;
}

interface Voice {
  speaker: Speaker;
  speakerId?: string;
  /** The hub session in which the speaker id is valid. */
  speakerAssignmentScopeId: string;
  recognizerMode: HandsFreeRecognizerMode;
  languageCode?: Culture;
}

/** One bubble. */
export interface HandsFreeConversationTurn extends Voice, Direction {
  id: string;
  state: Exclude<BubbleState, "preview">;
  parts: readonly TurnPart[];
  hasStartedPlayback?: boolean;
  /** The translation that was last spoken to its end. A corrected one is spoken again. */
  heardText?: string;

  /** The same speaker's next turn may join it until it is spoken. */
  acceptsConversationContinuation: boolean;
}

/** The sentence in progress. */
export interface HandsFreeDraftTurn extends Voice {
  id: string;
  sourceText: string;
  translatedText: string;
  recognitionStreamId?: string | number;
  createdAt: string;
  /** The id of the bubble that it continues. */
  continues?: string;
}

/** All bubbles of a screen. Immutable: each change gives a new record. */
export interface Talk {
  /** Oldest first. */
  turns: readonly HandsFreeConversationTurn[];
  draft?: HandsFreeDraftTurn;
  /** The last finished bubble: later speech may join it. */
  openTurnId?: string;
  /** The turns of discarded bubbles. Later events about them are ignored. */
  discarded: readonly string[];
  speakers: SpeakerAssignmentsByScope;
}

export const silentTalk: Talk = { turns: [], discarded: [], speakers: {} };

/** The settings for a new text. */
export interface TalkSetting {
  sides: LanguageSides;
  recognizerMode: HandsFreeRecognizerMode;
  autoplayExpected: boolean;
  clientSessionId: string;
  /** Clauses are compared with the verified phrases. */
  checksPhrases: boolean;
  now: number;
}

/** The time and six random characters. */
export function createTurnId(now: number): string {
  return `${now.toString(36)}-${Math.random().toString(36).slice(2, 8)}`;
}

export const findTurn = (talk: Talk, id: string | undefined) =>
  talk.turns.find((turn) => turn.id === id);

export const handsFreeTurnMatchesBackendTurnId = (
  turn: HandsFreeConversationTurn | undefined,
  backendTurnId: string | undefined,
): boolean => !!turn?.parts.some((part) => part.backendTurnId === backendTurnId);

export const findTurnByBackendId = (talk: Talk, backendTurnId: string | undefined) =>
  talk.turns.find((turn) => handsFreeTurnMatchesBackendTurnId(turn, backendTurnId));

export const joinTexts = (texts: readonly string[]): string =>
  texts
    .map((text) => text.trim())
    .filter(Boolean)
    .join(" ");

/** The whole translation, or nothing: "Take the pills" must not be spoken without "but not with alcohol". */
export const translationOf = ({ parts }: HandsFreeConversationTurn): string =>
  parts.every(({ translatedText }) => translatedText)
    ? joinTexts(parts.map(({ translatedText }) => translatedText))
    : "";

export function changeTurn(
  talk: Talk,
  id: string,
  change: (turn: HandsFreeConversationTurn) => HandsFreeConversationTurn,
): Talk {
  return { ...talk, turns: talk.turns.map((turn) => (turn.id === id ? change(turn) : turn)) };
}

/** Does nothing if the part's bubble was discarded. */
export function changePart(
  talk: Talk,
  backendTurnId: string,
  change: (part: TurnPart) => TurnPart,
): Talk {
  const turn = findTurnByBackendId(talk, backendTurnId);
  if (!turn) return talk;
  return changeTurn(talk, turn.id, (found) => ({
    ...found,
    parts: found.parts.map((part) => (part.backendTurnId === backendTurnId ? change(part) : part)),
  }));
}

export const markTurnPlaybackStarted = (talk: Talk, id: string): Talk =>
  changeTurn(talk, id, (turn) => ({ ...turn, hasStartedPlayback: true }));

export const markTurnHeard = (talk: Talk, id: string, heardText: string | undefined): Talk =>
  changeTurn(talk, id, (turn) => ({ ...turn, heardText }));

/** Ends the highlight of a new verified phrase. */
export function calmHighlights(talk: Talk, backendTurnId: string): Talk {
  const calm = (segments: readonly LiveTranslateTextSegment[]) =>
    segments.map((segment) => ({ ...segment, highlightedVerified: false }));
  return changePart(talk, backendTurnId, (part) => ({
    ...part,
    sourceSegments: calm(part.sourceSegments),
    translatedSegments: calm(part.translatedSegments),
  }));
}

export function discardTurn(talk: Talk, id: string): Talk {
  const gone = findTurn(talk, id);
  if (!gone) return talk;
  return {
    ...talk,
    turns: talk.turns.filter((turn) => turn !== gone),
    draft: talk.draft?.continues === id ? undefined : talk.draft,
    openTurnId: talk.openTurnId === id ? undefined : talk.openTurnId,
    discarded: [...talk.discarded, ...gone.parts.map(({ backendTurnId }) => backendTurnId)],
  };
}

export const dropDraft = (talk: Talk): Talk => ({ ...talk, draft: undefined });
