/*
 * Turns recognition events into new `Talk` values: partial texts become the draft, finished texts
 * become parts of bubbles. `hearSpeech` and `hearTurn` first settle the language and the side that
 * speaks it, because `recognizeVoice` needs that side to assign a speaker. `findTurnToJoin` then
 * decides whether the text goes on in the open bubble, by the same rule for a preview and a
 * finished turn. The given talk is never modified, so the caller has to keep the returned one and
 * pass it in with the next event, or the speaker assignments and the draft are lost.
 */
import { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import { resolveHandsFreeRecognizerMode } from "../handsFreeSettings";
import {
  directionOf,
  findTranslation,
  getHandsFreeResolvedLanguageCode,
  resolveHandsFreeRoleFromLanguageCode,
} from "./languageSides";
import type { HandsFreeRecognitionPayload, HandsFreeTurnFinalizedPayload } from "../hub/protocol";
import {
  assignConversationTranscriberSpeakerForScope,
  normalizeHandsFreeSpeakerId,
  resolveConversationTranscriberDisplay,
  type Speaker,
} from "./speakers";
import { createHandsFreeDisplaySegmentsFromText, hasClauses } from "./textPieces";
import {
  changePart,
  changeTurn,
  createTurnId,
  findTurn,
  findTurnByBackendId,
  type HandsFreeConversationTurn,
  type HandsFreeDraftTurn,
  type Talk,
  type TalkSetting,
  type TurnPart,
} from "./turns";

const { ConversationTranscriber } = HandsFreeRecognizerMode;

/** Determines the speaker of a text, and assigns a new speaker to a side. */
function recognizeVoice(
  { speakers: known, draft }: Pick<Talk, "speakers"> & { draft?: { speakerId?: string } },
  heard: HandsFreeRecognitionPayload | HandsFreeTurnFinalizedPayload,
  side: Speaker,
  setting: TalkSetting,
  isFinished: boolean,
) {
  // A payload that names the transcriber mode overrules the setting. With another mode in the
  // payload, or none, the setting decides.
  const recognizerMode =
    heard.recognizerMode === ConversationTranscriber
      ? ConversationTranscriber
      : resolveHandsFreeRecognizerMode(setting.recognizerMode);
  const scope = heard.sessionId || heard.clientSessionId || setting.clientSessionId;
  const ownId = normalizeHandsFreeSpeakerId(heard.speakerId);
  const voice = { speakerAssignmentScopeId: scope, recognizerMode };
  // Outside the transcriber mode the given side is the speaker, and no assignment is recorded.
  if (recognizerMode !== ConversationTranscriber)
    return { ...voice, speaker: side, speakerId: ownId, speakers: known };
  // An event without a usable speaker id takes over the id of the draft, or of the turn that it
  // corrects.
  const speakerId = ownId ?? draft?.speakerId;
  const speakers = assignConversationTranscriberSpeakerForScope(
    known,
    scope,
    speakerId,
    side,
    isFinished,
  );
  // The speaker is read back from the assignments, since it may differ from `side`: a settled
  // speaker keeps the first side in whatever language, and one who found no free place comes out
  // as "unknown".
  const { speaker } = resolveConversationTranscriberDisplay(speakers[scope], speakerId);
  return { ...voice, speaker, speakerId, speakers };
}

/**
 * A missing value is no difference, so an event without a speaker id or language can still join a
 * bubble. "A" and " a " are equal, "A" and "B" differ.
 */
const differ = (a: string | undefined, b: string | undefined) =>
  !!a && !!b && a.trim().toLowerCase() !== b.trim().toLowerCase();

/**
 * The bubble that a text joins: the last one, if its translation isn't spoken yet and the same speaker goes on in the
 * same language. Without automatic playback each turn has a bubble of its own.
 */
function findTurnToJoin(
  talk: Talk,
  next: Pick<HandsFreeDraftTurn, "speaker" | "speakerId" | "languageCode" | "recognizerMode">,
  { autoplayExpected }: TalkSetting,
): HandsFreeConversationTurn | undefined {
  const open = findTurn(talk, talk.openTurnId);
  if (!open || !autoplayExpected || next.recognizerMode !== ConversationTranscriber)
    return undefined;
  // A failed bubble takes no further text, and neither does one whose playback has begun, as the
  // added words would be missing from what is heard.
  const isOpen =
    open.acceptsConversationContinuation && !open.hasStartedPlayback && open.state === "finalized";
  // Two unknown speakers may be two people, so they are never joined.
  const isSameVoice =
    open.speaker !== "unknown" &&
    open.speaker === next.speaker &&
    !differ(open.speakerId, next.speakerId) &&
    !differ(open.languageCode, next.languageCode);
  return isOpen && isSameVoice ? open : undefined;
}

/** Takes a partial text, which replaces the one before. */
export function hearSpeech(
  talk: Talk,
  heard: HandsFreeRecognitionPayload,
  setting: TalkSetting,
): Talk {
  const sourceText = heard.text?.trim() ?? "";
  // Returning the same object lets the view from `createTurnsView` reuse its last result.
  if (!sourceText && Object.keys(heard.translations ?? {}).length === 0) return talk;
  const { sides, now } = setting;
  const incoming = getHandsFreeResolvedLanguageCode(heard);
  // When another speaker id arrives, the old draft is dropped. Otherwise the new preview would
  // inherit its id, start time, language and translation.
  const hasChangedVoice =
    talk.draft?.recognizerMode === ConversationTranscriber &&
    differ(talk.draft.speakerId, normalizeHandsFreeSpeakerId(heard.speakerId));
  const draft = hasChangedVoice ? undefined : talk.draft;

  // A language of neither side is an error of the hub, so the one before stays.
  const isKnown = resolveHandsFreeRoleFromLanguageCode(incoming, sides) !== "unknown";
  const languageCode = isKnown ? incoming : draft?.languageCode;
  const side = resolveHandsFreeRoleFromLanguageCode(languageCode, sides);
  const { speakers, ...voice } = recognizeVoice({ ...talk, draft }, heard, side, setting, false);
  // If the language fits neither side, the assigned speaker picks the translation. If that is
  // unknown too, `findTranslation` gives a text only when there is exactly one.
  const translatedText = findTranslation(
    heard.translations,
    side === "unknown" ? voice.speaker : side,
    sides,
  );
  const next: HandsFreeDraftTurn = {
    ...voice,
    id: draft?.id ?? createTurnId(now),
    createdAt: draft?.createdAt ?? new Date(now).toISOString(),
    languageCode,
    sourceText,
    translatedText: translatedText || (draft?.translatedText ?? ""),
    recognitionStreamId: heard.streamId ?? undefined,
  };
  // Determined anew with each partial, since the open bubble may have started to play in the
  // meantime.
  const continues = findTurnToJoin(talk, next, setting)?.id;
  return { ...talk, speakers, draft: { ...next, continues } };
}

/** Takes a finished turn or its correction. Gives its part too, or none if it has no text. */
export function hearTurn(
  talk: Talk,
  heard: HandsFreeTurnFinalizedPayload,
  setting: TalkSetting,
): { talk: Talk; part?: TurnPart } {
  const { sides, now, autoplayExpected } = setting;
  const { draft } = talk;
  const repeated = findTurnByBackendId(talk, heard.turnId ?? undefined);
  // A correction builds on the turn that it corrects. The draft may already belong to somebody
  // else, whose speaker id must not slip in.
  const before = repeated ?? draft;
  const languageCode =
    getHandsFreeResolvedLanguageCode(heard) ??
    before?.languageCode ??
    findTurn(talk, talk.openTurnId)?.languageCode;
  const languageSide = resolveHandsFreeRoleFromLanguageCode(languageCode, sides);
  const told = heard.speaker;
  // A side named by the hub goes before the one found by language. Other values, such as null,
  // leave it to the language.
  const side = told === "driver" || told === "responder" ? told : languageSide;
  const { speakers, ...voice } = recognizeVoice(
    { speakers: talk.speakers, draft: before },
    heard,
    side,
    setting,
    true,
  );

  const part = describePart(heard, voice.recognizerMode, setting);
  const settled: Talk = { ...talk, speakers, draft: undefined };
  // An empty final text still ends the draft and keeps the new speaker assignments, but adds no
  // bubble.
  if (!part.sourceText) return { talk: settled };
  // The direction follows the language rather than the person: if the driver's side has Finnish
  // and the driver speaks the responder's English, the translation goes into Finnish.
  const spokenBy = languageSide === "unknown" ? side : languageSide;
  const spoken = { ...voice, languageCode, ...directionOf(spokenBy, sides) };
  if (repeated) {
    const next = changePart(settled, part.backendTurnId, () => part);
    // The hub may correct the language, too. A bubble with other parts keeps its own.
    const isAlone = repeated.parts.length === 1;
    const correct = (turn: HandsFreeConversationTurn) =>
      stateByTranslation(isAlone ? { ...turn, ...spoken } : turn);
    return { talk: changeTurn(next, repeated.id, correct), part };
  }
  const joined = findTurnToJoin(talk, { ...voice, languageCode }, setting);
  // A turn without a translation gets a bubble of its own, so that the earlier text keeps its translation.
  if (joined && part.translatedText) {
    // The bubble keeps its own speaker, language and direction. Only its parts and state change.
    const next = changeTurn(settled, joined.id, (turn) =>
      stateByTranslation({ ...turn, parts: [...turn.parts, part] }),
    );
    return { talk: next, part };
  }
  const turn = stateByTranslation({
    ...spoken,
    // Keeps the id of the preview.
    id: draft && !draft.continues ? draft.id : createTurnId(now),
    state: "finalized",
    parts: [part],
    acceptsConversationContinuation: autoplayExpected,
  });
  return { talk: { ...settled, turns: [...talk.turns, turn], openTurnId: turn.id }, part };
}

/** A bubble counts as failed until all its parts have a translation. */
export function stateByTranslation(turn: HandsFreeConversationTurn): HandsFreeConversationTurn {
  // Also run after corrections, so a translation that arrives late turns a failed bubble into a
  // finalized one.
  const isWhole = turn.parts.every(({ translatedText }) => translatedText);
  return { ...turn, state: isWhole ? "finalized" : "failed" };
}

function describePart(
  heard: HandsFreeTurnFinalizedPayload,
  recognizerMode: HandsFreeRecognizerMode,
  { now, checksPhrases }: TalkSetting,
): TurnPart {
  const backendTurnId = heard.turnId || createTurnId(now);
  const sourceText = heard.sourceText?.trim() ?? "";
  const translatedText = heard.translatedText?.trim() ?? "";
  const isVerified = heard.translationMethod === "verified";
  // The check marks the verified clauses one by one.
  const isChecked = checksPhrases && recognizerMode !== ConversationTranscriber;
  // With the check on and outside the transcriber mode, "Yes." stays verified as a whole, while
  // "Yes, thanks." has two clauses and starts unverified. Two clauses in either the source or the
  // translation are enough.
  const verified = isVerified && !(isChecked && hasClauses({ sourceText, translatedText }));
  const look = { backendTurnId, verified, highlightedVerified: verified };
  return {
    backendTurnId,
    sourceText,
    translatedText,
    createdAt: new Date(now).toISOString(),
    sourceSegments: createHandsFreeDisplaySegmentsFromText(
      `${backendTurnId}-source-final`,
      sourceText,
      look,
    ),
    translatedSegments: createHandsFreeDisplaySegmentsFromText(
      `${backendTurnId}-target-final`,
      translatedText,
      { ...look, boldWhenHighlightedVerified: true },
    ),
  };
}
