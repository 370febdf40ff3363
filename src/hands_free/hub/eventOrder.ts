import type { EventPosition } from "./protocol";

/** The place of the latest event. Empty before the first one. */
export interface RecognitionEventCursor {
  sessionId?: string;
  streamId?: string | number;
  recognitionGeneration?: number;
  /** Never goes down. */
  autoplayRevision?: number;
  latestSequence?: number;
  latestFinalEndOffsetInTicks?: number;
  latestFinalizedRecognitionGeneration?: number;
}

interface RecognitionEventCursorEvaluation {
  accepted: boolean;
  /** Replaces the cursor, also after a refusal. */
  nextCursor: RecognitionEventCursor;
  reason?: string;
}

export function advanceRecognitionEventCursorAutoplayRevision(
  cursor: RecognitionEventCursor,
  revision: number | null | undefined,
): RecognitionEventCursor {
  return typeof revision === "number" && revision > (cursor.autoplayRevision ?? -Infinity)
    ? { ...cursor, autoplayRevision: revision }
    : cursor;
}

const read = (event: EventPosition) => ({
  session: event.sessionId || undefined,
  stream: event.streamId ?? undefined,
  sequence: event.sequence ?? undefined,
  generation: event.recognitionGeneration ?? undefined,
  end:
    typeof event.offsetInTicks === "number"
      ? event.offsetInTicks + (event.durationInTicks ?? 0)
      : undefined,
});

const areBothKnown = (a: unknown, b: unknown) => a !== undefined && b !== undefined;

/** Tells whether a partial text ("recognizing") or a finished turn ("recognized") is new. */
export function evaluateRecognitionEventCursor(
  cursor: RecognitionEventCursor,
  event: EventPosition,
  kind: "recognizing" | "recognized",
): RecognitionEventCursorEvaluation {
  const { session, stream, sequence, generation, end } = read(event);
  const refuse = (reason: string, nextCursor = cursor) => ({ accepted: false, nextCursor, reason });
  const advance = (next: RecognitionEventCursor) =>
    advanceRecognitionEventCursorAutoplayRevision(next, event.autoplayRevision);

  if (session === undefined && stream === undefined && sequence === undefined)
    return { accepted: true, nextCursor: cursor, reason: "legacy_payload" };
  if (session === undefined || stream === undefined || sequence === undefined)
    return refuse("incomplete_backend_cursor");
  const known = cursor.recognitionGeneration;
  if (generation !== undefined) {
    if (known !== undefined && generation < known) return refuse("stale_recognition_generation");
    if (generation === cursor.latestFinalizedRecognitionGeneration)
      return refuse("recognition_generation_already_finalized");
  }

  const isFinal = kind === "recognized";
  const hasChanged =
    cursor.sessionId !== session ||
    cursor.streamId !== stream ||
    (areBothKnown(generation, known) && generation !== known);
  if (hasChanged) {
    const nextCursor = advance({
      sessionId: session,
      streamId: stream,
      recognitionGeneration: generation,
      autoplayRevision: cursor.autoplayRevision,
      latestSequence: sequence,
      latestFinalizedRecognitionGeneration: isFinal ? generation : undefined,
      latestFinalEndOffsetInTicks: isFinal ? end : undefined,
    });
    return { accepted: true, nextCursor, reason: "backend_cursor_changed" };
  }
  if (sequence <= (cursor.latestSequence ?? -Infinity)) return refuse("out_of_order_sequence");

  const next = advance({
    ...cursor,
    recognitionGeneration: generation ?? known,
    latestSequence: sequence,
  });
  const finalEnd = cursor.latestFinalEndOffsetInTicks;
  if (!isFinal)
    return end !== undefined && finalEnd !== undefined && end <= finalEnd
      ? refuse("partial_before_latest_final_offset", next)
      : { accepted: true, nextCursor: next };
  return {
    accepted: true,
    nextCursor: {
      ...next,
      latestFinalEndOffsetInTicks: end === undefined ? finalEnd : Math.max(end, finalEnd ?? 0),
      latestFinalizedRecognitionGeneration:
        generation ?? cursor.latestFinalizedRecognitionGeneration,
    },
  };
}

/** Tells whether a request to speak belongs to a finished turn and to the current autoplay setting. */
export function evaluatePlaybackRequestCursor(
  cursor: RecognitionEventCursor,
  event: EventPosition,
  isOfFinishedTurn: boolean,
): RecognitionEventCursorEvaluation {
  const { session, stream, sequence, generation } = read(event);
  const revision = event.autoplayRevision ?? undefined;
  const refuse = (reason: string) => ({ accepted: false, nextCursor: cursor, reason });
  const differs = (given: unknown, known: unknown) => areBothKnown(given, known) && given !== known;

  if (session === undefined || stream === undefined || sequence === undefined)
    return refuse("incomplete_backend_cursor");
  const { latestSequence } = cursor;
  if (cursor.sessionId !== session || latestSequence === undefined)
    return refuse("missing_finalized_turn_cursor");
  // The request has its turn's generation, which later speech may have raised.
  const newestGeneration = cursor.recognitionGeneration ?? Infinity;
  if (generation !== undefined && generation > newestGeneration)
    return refuse("stale_recognition_generation");
  if (differs(revision, cursor.autoplayRevision)) return refuse("stale_autoplay_revision");
  if (sequence <= latestSequence) return refuse("out_of_order_sequence");
  if (!isOfFinishedTurn) return refuse("turn_mismatch");
  return {
    accepted: true,
    nextCursor: {
      ...cursor,
      autoplayRevision: revision ?? cursor.autoplayRevision,
      latestSequence: sequence,
    },
  };
}
