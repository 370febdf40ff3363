/*
 * Plays speech while it is still arriving, or as a whole where streaming isn't possible. play ties
 * the turn's abort signal to the connection; speak collects the pieces that receive reads and
 * decodes them on the way. The first samples open the output and later ones are appended to it.
 * When the response ends, all bytes go to keep, and then the output plays to its end or the kept
 * sound is played.
 */
import type { Play } from "#/platform/audioPlayback/types";
import type { StreamedResponse } from "#/platform/streamedResponses/types";
import type { Loudspeaker, SoundStream } from "#/platform/loudspeaker/types";
import { joinBytes } from "#/platform/pcm/frames";
import { NotWavError, WavReader } from "#/platform/pcm/WavReader";
import { unlessAborted } from "#/platform/scheduling/aborting";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { cancellation } from "#/platform/speechStream/cancellation";
import type { VoiceTurn } from "#/platform/voice/voice";
import type { SpeechRequest, SpeechStream, SpeechStreamOptions } from "./types";

const FIRST_BYTE_LIMIT_MS = 10_000;
/** Shorter than the first limit, since the caller also has to wait for the retry. */
const NEXT_BYTE_LIMIT_MS = 5000;

interface SpeechStreamMeans {
  /** Streams the response where the backend client can't. */
  fetch?: Parameters<SpeechRequest["send"]>[1];
  open: Loudspeaker["open"];
  play: Play;
}

export function createSpeechStream({ fetch, open, play }: SpeechStreamMeans): SpeechStream {
  async function receive(
    request: SpeechRequest,
    connection: AbortSignal,
    take: (piece: Uint8Array) => Promise<void>,
  ): Promise<void> {
    const sending = request.send(
      connection,
      fetch,
    ) as Promise<unknown> as Promise<StreamedResponse>;
    const { ok, status, body } = await withinLimit(sending, FIRST_BYTE_LIMIT_MS);
    const reader = ok ? body?.getReader() : undefined;
    if (!reader) throw new Error(`No speech was sent (${status})`);
    // The first piece may take 10 seconds, each later one 5. Only the reading is timed, not what
    // take does with the piece.
    for (let count = 0; ; count += 1) {
      const limit = count === 0 ? FIRST_BYTE_LIMIT_MS : NEXT_BYTE_LIMIT_MS;
      const { done, value } = await withinLimit(reader.read(), limit);
      // Prevents storing half a speech.
      if (connection.aborted) throw cancellation();
      // An end before any piece is an error, so that an empty sound is never kept.
      if (done && count === 0) throw new Error("The speech was empty");
      if (done || !value) return;
      await take(value);
    }
  }

  async function speak(
    { request, speed, onStarted, keep }: SpeechStreamOptions,
    turn: VoiceTurn,
    connection: AbortSignal,
  ): Promise<void> {
    const pieces: Uint8Array[] = [];
    const wav = new WavReader();
    /** null when the sound can only be played as a whole. */
    let output: SoundStream | null | undefined;
    try {
      await receive(request, connection, async (piece) => {
        pieces.push(piece);
        // Once the output is null, the remaining pieces are only collected.
        const samples = output === null ? null : readSamples(wav, piece);
        // The piece held no complete samples yet, for example just the header. The output stays
        // undefined, so the next piece still counts as the first.
        if (samples?.length === 0) return;
        const isFirst = output === undefined;
        // Opening may also yield null, for instance in browsers at a speed other than 1. Then the
        // sound is played as a whole, too.
        if (isFirst) output = samples && (await open(wav.sampleRate, speed, turn));
        // The turn may have been aborted while the output opened. Thrown here, the error reaches
        // the catch below, which stops the new output.
        if (turn.signal.aborted) throw cancellation();
        if (!samples || !output) return;
        output.write(samples);
        if (isFirst) onStarted();
      });
    } catch (error) {
      output?.stop();
      throw error;
    }
    // Reached only when the whole response has arrived, so partial speech isn't kept.
    const keeping = keep(joinBytes(pieces));
    // Here a failure to keep the sound is fatal, because playback needs what keep returns.
    if (!output) return play(await keeping, turn, { speed, onStarted });
    keeping.catch(() => {
      // Not fatal: the speech is generated again the next time.
    });
    return output.finish();
  }

  return {
    play: async (options, turn) => {
      // An abort listener isn't called for a signal that was aborted earlier, so this is checked
      // first.
      if (turn.signal.aborted) throw cancellation();
      const connection = new AbortController();
      const disconnect = () => connection.abort();
      turn.signal.addEventListener("abort", disconnect);
      try {
        const speaking = speak(options, turn, connection.signal);
        await unlessAborted(speaking, [turn.signal], cancellation);
        return { generated: true };
      } finally {
        turn.signal.removeEventListener("abort", disconnect);
        // withinLimit leaves a step running when it gives up, so the connection is aborted after
        // failures as well.
        disconnect();
      }
    },
  };
}

/** Returns null when the sound can only be played as a whole. */
function readSamples(wav: WavReader, piece: Uint8Array): Float32Array<ArrayBuffer> | null {
  try {
    return wav.read(piece);
  } catch (error) {
    // Only an unsuitable format leads to playing as a whole; other errors end the speech.
    if (error instanceof NotWavError) return null;
    throw error;
  }
}
