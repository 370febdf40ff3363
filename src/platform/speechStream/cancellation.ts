/** The message of the error that a stopped speech rejects with. */
const STREAMING_TTS_CANCELLED_ERROR = "STREAMING_TTS_CANCELLED";

export const isStreamingTtsCancellation = (error: unknown): boolean =>
  error instanceof Error && error.message === STREAMING_TTS_CANCELLED_ERROR;

export const cancellation = (): Error => new Error(STREAMING_TTS_CANCELLED_ERROR);
