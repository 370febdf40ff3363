/*
 * Decides for each recognised text whether it is a new segment, a new wording of a known one, or a
 * merger of several. The caller owns the list of segments and passes it in with each result; it
 * gets a new list back and has to keep that for the next call. Between calls only the links from
 * result ids to segments, the latest revisions and the speakers' order are remembered. A known
 * link is tried first, then overlap in the audio, and a new segment is made if neither fits.
 */
import type { LanguageSide, SideIndex } from "#/offline/contract/labSettings";
import type { TranscriptionResult } from "#/offline/contract/pipelineExecutor";
import {
  resolvedSegmentLanguage,
  type ConversationSegment,
  type SegmentLanguage,
} from "./ConversationSegment";
import { speakerOf } from "./speakerOf";

type NewSegment = Pick<
  ConversationSegment,
  "turnId" | "side" | "language" | "sourceText" | "input" | "speakerDiarization"
>;

interface Heard {
  result: TranscriptionResult;
  segments: ConversationSegment[];
  languagePair: readonly [LanguageSide, LanguageSide];
  turnId: string;
  speakerDiarization: boolean;
}

type Reconciliation =
  /** Only the speaker has changed. */
  | { type: "metadata"; segment: ConversationSegment }
  | {
      /**
       * Here the wording was taken over: the list is complete, and the removed ids are those
       * merged into the segment.
       */
      type: "source";
      segment: ConversationSegment;
      removedIds: string[];
      segments: ConversationSegment[];
    };

type Span = { offsetMs: number; durationMs: number };

const endOf = ({ offsetMs, durationMs }: Span) => offsetMs + durationMs;

const isWithin = (inner: Span, outer: Span) =>
  inner.offsetMs >= outer.offsetMs && endOf(inner) <= endOf(outer);

/**
 * More than half of the shorter one must be shared; exactly half is not enough. Spans that don't
 * touch give a negative value and so false.
 */
function overlapsMostly(one: Span, other: Span): boolean {
  const start = Math.max(one.offsetMs, other.offsetMs);
  const common = Math.min(endOf(one), endOf(other)) - start;
  return common > Math.min(one.durationMs, other.durationMs) / 2;
}

/**
 * An offset of 0 is valid, hence the comparison with undefined. A duration of 0 gives no span.
 */
const spanOf = ({ offsetMs, durationMs }: ConversationSegment): Span | undefined =>
  offsetMs !== undefined && durationMs ? { offsetMs, durationMs } : undefined;

/** The text was first taken for a part of a finished sentence, but is a new one. */
function outgrows(result: TranscriptionResult, segment: ConversationSegment): boolean {
  // Only a final segment can be outgrown. One from 0 to 2000 ms is, by a result from 1900 to 3200
  // ms, as they share just 100 ms.
  const span = segment.sourceFinal && result.durationMs > 0 && spanOf(segment);
  return !!span && !overlapsMostly(span, result);
}

function sideOf(
  { language }: TranscriptionResult,
  pair: readonly [LanguageSide, LanguageSide],
): SideIndex | undefined {
  // Whole codes are compared without regard to case. If both sides match, the first wins.
  const code = language.toLowerCase();
  const side = pair.findIndex(({ cultureCode, translationCode }) =>
    [cultureCode.toLowerCase(), translationCode.toLowerCase()].includes(code),
  );
  return side === -1 ? undefined : (side as SideIndex);
}

/**
 * Takes the pair's own culture code and not the recogniser's spelling, so that a later revision
 * compares as equal and keeps its translation.
 */
function languageOf(result: TranscriptionResult, side?: LanguageSide): SegmentLanguage {
  if (side)
    return {
      status: result.languageUncertain ? "inferred" : "confirmed",
      language: side.cultureCode,
    };
  return result.detectedLanguage
    ? { status: "outsideSelection", language: result.detectedLanguage }
    : { status: "unknown" };
}

/** Maps a recogniser's texts, which grow, change and merge, to segments that keep their ids. */
export class ConversationSegments {
  /**
   * Survives a reset, which is what keeps the ids unique.
   */
  #count = 0;
  /** By result id. */
  readonly #segmentIds = new Map<string, string>();
  readonly #revisions = new Map<string, number>();
  readonly #speakers = new Map<string, number>();

  /** Starts another interaction. Segment ids stay unique. */
  reset(): void {
    this.#segmentIds.clear();
    this.#revisions.clear();
    this.#speakers.clear();
  }

  create(fields: NewSegment): ConversationSegment {
    this.#count += 1;
    return {
      ...fields,
      segmentId: `segment:${this.#count}`,
      revision: 1,
      sourceFinal: fields.input === "typed",
      committed: false,
      playback: "idle",
    };
  }

  /** Undefined if the result contains nothing new. */
  reconcile({
    result,
    segments,
    languagePair,
    turnId,
    speakerDiarization,
  }: Heard): Reconciliation | undefined {
    // Repeated and late revisions stop here. An unseen result counts as 0, so revisions have to
    // start at 1.
    if (result.revision <= (this.#revisions.get(result.resultId) ?? 0)) return undefined;
    const side = sideOf(result, languagePair);
    const speakerId = speakerOf(result.speakerId);
    const overlapping = this.#overlapping(result, segments, side, speakerId);
    // Only a final result may absorb others. The spans exist, since #overlapping leaves out
    // segments without one.
    const contained = result.final
      ? overlapping.filter((segment) => isWithin(spanOf(segment)!, result))
      : [];
    const knownId = this.#segmentIds.get(result.resultId);
    const target =
      segments.find((segment) => segment.segmentId === knownId && !outgrows(result, segment)) ??
      (overlapping.length === 1 ? overlapping[0] : contained[0]);

    // Noted before the early returns, so that an ignored revision isn't considered again and the
    // next one finds the same segment.
    this.#revisions.set(result.resultId, result.revision);
    if (target) this.#segmentIds.set(result.resultId, target.segmentId);
    // A partial text never replaces a final one.
    if (target?.sourceFinal && !result.final) return undefined;
    const speaker = { speakerId, speakerIndex: this.#indexOf(speakerId) };
    if (target?.committed) return { type: "metadata", segment: { ...target, ...speaker } };

    const language = languageOf(result, side === undefined ? undefined : languagePair[side]);
    const former =
      target ??
      this.create({
        turnId,
        side: side ?? 0,
        language,
        sourceText: result.text,
        input: "spoken",
        speakerDiarization,
      });
    // The revision grows even if a different result takes over: a segment at 1 that gets a result
    // at 1 becomes 2.
    const segment: ConversationSegment = {
      ...former,
      ...speaker,
      language,
      side: side ?? former.side,
      sourceText: result.text,
      sourceFinal: result.final,
      offsetMs: result.offsetMs,
      durationMs: result.durationMs,
      revision: Math.max(result.revision, target ? target.revision + 1 : 1),
      latencies: result.latencies,
      lacks: undefined,
      // The translation of the former revision stays until the new one arrives.
      translation: language.language === former.language.language ? former.translation : undefined,
    };
    const removedIds = contained
      .map(({ segmentId }) => segmentId)
      .filter((id) => id !== segment.segmentId);
    this.#segmentIds.set(result.resultId, segment.segmentId);
    // Results of merged segments now lead to the remaining one. Otherwise a late word on one of
    // them could appear as a new sentence.
    for (const [resultId, id] of this.#segmentIds)
      if (removedIds.includes(id)) this.#segmentIds.set(resultId, segment.segmentId);
    // A known segment is replaced where it stands. Without a target nothing was contained either,
    // so the new one is just appended.
    return {
      type: "source",
      segment,
      removedIds,
      segments: target
        ? segments
            .filter(({ segmentId }) => !removedIds.includes(segmentId))
            .map((other) => (other === target ? segment : other))
        : [...segments, segment],
    };
  }

  /** Segments of this interaction that overlap with the result in the audio. */
  #overlapping(
    result: TranscriptionResult,
    segments: ConversationSegment[],
    side: SideIndex | undefined,
    speakerId: string | undefined,
  ): ConversationSegment[] {
    if (result.durationMs <= 0) return [];
    // Leaves out segments that no result of this interaction leads to, such as those from before a
    // reset.
    const heard = new Set(this.#segmentIds.values());
    return segments.filter((segment) => {
      const span = spanOf(segment);
      if (!span || !heard.has(segment.segmentId)) return false;
      // Two final texts are two sentences, however much they overlap.
      if (segment.sourceFinal && result.final) return false;
      // The side counts only if both languages are known, because a segment in an unknown language
      // has side 0 by default.
      const isOtherSide =
        side !== undefined && resolvedSegmentLanguage(segment.language) && segment.side !== side;
      const isOtherSpeaker = speakerId && segment.speakerId && segment.speakerId !== speakerId;
      return !isOtherSide && !isOtherSpeaker && overlapsMostly(span, result);
    });
  }

  #indexOf(speakerId: string | undefined): number | undefined {
    if (!speakerId) return undefined;
    // The size before insertion is the next free index: the first speaker gets 0, the second 1,
    // and a returning one keeps theirs.
    const index = this.#speakers.get(speakerId) ?? this.#speakers.size;
    this.#speakers.set(speakerId, index);
    return index;
  }
}
