/*
 * Turns a `Talk` into the list of bubbles to display, with texts, colours and the actions that
 * each one allows. The function from `createTurnsView` draws finished turns with `drawTurn` and
 * puts a live draft last, merged by `drawDraft` with the bubble that it continues. Results are
 * cached by object identity, so turns, speaker lists and talks must be replaced and never modified
 * in place, or the display goes stale.
 */
import type { LiveTranslateTextSegment } from "#/live_translate/box/LiveTranslateTextSegmentText";
import { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import type { ShownTurn } from "../conversationState";
import { canTranslate } from "./languageSides";
import {
  displayOfSide,
  resolveConversationTranscriberDisplay,
  type SpeakerAssignmentsByScope,
} from "./speakers";
import {
  findTurn,
  type HandsFreeConversationTurn,
  type HandsFreeDraftTurn,
  joinTexts,
  type Talk,
  translationOf,
} from "./turns";

/** A described bubble, with the speakers that gave it its colour. */
type Drawn = { voices: unknown; shown: ShownTurn };

/**
 * `every` is true for an empty list, so the length check keeps a bubble without a translation from
 * counting as verified.
 */
const isAllVerified = (segments: readonly LiveTranslateTextSegment[]) =>
  segments.length > 0 && segments.every(({ verified }) => verified);

function displayOf(
  voice: HandsFreeConversationTurn | HandsFreeDraftTurn,
  speakers: SpeakerAssignmentsByScope,
) {
  // In the transcriber mode, speaker and colour are looked up at drawing time, so a bubble follows
  // the current assignments and not the speaker stored in the turn.
  const { speaker, speakerId, speakerAssignmentScopeId, recognizerMode } = voice;
  // A typed text has a side, but no speaker id.
  const hasVoice = recognizerMode === HandsFreeRecognizerMode.ConversationTranscriber && speakerId;
  if (!hasVoice) return displayOfSide(speaker);
  return resolveConversationTranscriberDisplay(speakers[speakerAssignmentScopeId], speakerId);
}

/**
 * Without a machine voice, a recorded sound is needed for every part, since one silent part would
 * leave a gap.
 */
const canBeHeard = ({ into, parts }: HandsFreeConversationTurn) =>
  !!into.voiceCultureCode || parts.every(({ sound }) => sound);

function drawTurn(turn: HandsFreeConversationTurn, speakers: SpeakerAssignmentsByScope): ShownTurn {
  const { speaker, colorVariant } = displayOf(turn, speakers);
  const translatedText = translationOf(turn);
  // If the turn as a whole has no translation to show, the segments of single parts are left out
  // too, which keeps text and segments in step.
  const translatedSegments = translatedText
    ? turn.parts.flatMap((part) => part.translatedSegments)
    : [];
  return {
    id: turn.id,
    bubbleState: turn.state,
    speaker,
    speakerColorVariant: colorVariant,
    sourceText: joinTexts(turn.parts.map(({ sourceText }) => sourceText)),
    sourceSegments: turn.parts.flatMap((part) => part.sourceSegments),
    languageCode: turn.languageCode,
    translatedText,
    translatedSegments,
    translatedSpeechCultureCode: turn.into.voiceCultureCode ?? turn.into.speechCultureCode,
    usesVerifiedTranslation: isAllVerified(translatedSegments),
    canTranslate: canTranslate(turn),
    canReplay: !!translatedText && canBeHeard(turn),
    canDiscard: true,
  };
}

/** The sentence in progress, after the text of the bubble that it continues. */
function drawDraft(
  draft: HandsFreeDraftTurn,
  base: ShownTurn | undefined,
  talk: Talk,
  canDiscard: boolean,
): ShownTurn {
  const { speaker, colorVariant } = displayOf(draft, talk.speakers);
  const { id, sourceText, translatedText } = draft;
  const source = { id: `${id}-source-preview`, text: sourceText };
  const translated = { id: `${id}-target-preview`, text: translatedText };
  // With a base the preview takes over its id, so it replaces that bubble: "T1 t2" and the draft
  // "and" show as one bubble "T1 t2 and". An empty draft text adds no segment.
  return {
    id: base?.id ?? id,
    bubbleState: "preview",
    speaker,
    speakerColorVariant: colorVariant,
    sourceText: joinTexts([base?.sourceText ?? "", sourceText]),
    sourceSegments: [...(base?.sourceSegments ?? []), ...(sourceText ? [source] : [])],
    languageCode: draft.languageCode,
    translatedText: joinTexts([base?.translatedText ?? "", translatedText]),
    translatedSegments: [
      ...(base?.translatedSegments ?? []),
      ...(translatedText ? [translated] : []),
    ],
    translatedSpeechCultureCode: base?.translatedSpeechCultureCode,
    usesVerifiedTranslation: false,
    canTranslate: false,
    canReplay: false,
    canDiscard,
  };
}

/** Describes all bubbles. Each stays the same object until something in it changes. */
export function createTurnsView() {
  // The weak keys let the drawing of a replaced turn be freed together with the turn.
  const drawn = new WeakMap<HandsFreeConversationTurn, Drawn>();
  let last: { talk?: Talk; canDiscardDraft?: boolean; turns: readonly ShownTurn[] } = { turns: [] };

  function draw(turn: HandsFreeConversationTurn, { speakers }: Talk): ShownTurn {
    const voices = speakers[turn.speakerAssignmentScopeId];
    const known = drawn.get(turn);
    // A new speaker in the same session replaces that session's list, so its bubbles are drawn
    // again. Those of other sessions keep their objects.
    if (known && known.voices === voices) return known.shown;
    const shown = drawTurn(turn, speakers);
    drawn.set(turn, { voices, shown });
    return shown;
  }

  return (talk: Talk, canDiscardDraft: boolean): readonly ShownTurn[] => {
    if (last.talk === talk && last.canDiscardDraft === canDiscardDraft) return last.turns;
    const { draft } = talk;
    // Without a known language or any text the draft stays hidden, and the bubble that it
    // continues is shown as usual.
    const isLive = !!draft?.languageCode && !!(draft.sourceText || draft.translatedText);
    const base = findTurn(talk, draft?.continues);
    // The continued bubble is taken out here because the draft below contains its text, which
    // would otherwise appear twice.
    const turns = talk.turns
      .filter((turn) => !isLive || turn !== base)
      .map((turn) => draw(turn, talk));
    if (isLive) turns.push(drawDraft(draft, base && draw(base, talk), talk, canDiscardDraft));
    last = { talk, canDiscardDraft, turns };
    return turns;
  };
}
