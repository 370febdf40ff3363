/*
 * Feeds clips into a player stream that opens with the first clip and stays open until `finish` or
 * `cancel`. A playback error is stored on the stream and surfaces in the next `enqueue` or in
 * `finish`.
 */
import type { PcmPlayback } from "#/platform/conversationAudio/types";

interface Stream {
  id: string;
  /** Played, cancelled or failed. */
  ended: Promise<void>;
  /**
   * Kept here because `ended` never rejects, so a failure nobody is waiting for causes no
   * unhandled rejection.
   */
  failure?: { error: unknown };
}

let count = 0;

/** Plays clips one after another, in one stream until `finish`. */
export class NativePcmPlayback {
  readonly #player: PcmPlayback;
  #stream?: Stream;

  constructor(player: PcmPlayback) {
    this.#player = player;
  }

  async enqueue(clip: Uint8Array): Promise<void> {
    this.#stream ??= this.#open();
    if (this.#stream.failure) throw this.#stream.failure.error;
    await this.#player.appendPcmStream(this.#stream.id, clip);
  }

  /** Completes when all clips were played. */
  async finish(): Promise<void> {
    const stream = this.#stream;
    if (!stream) return;
    try {
      if (!stream.failure) await this.#player.finishPcmStream(stream.id);
      await stream.ended;
      if (stream.failure) throw stream.failure.error;
    } finally {
      // After a `cancel` during the wait, a newer stream may be open, and it must stay.
      if (this.#stream === stream) this.#stream = undefined;
    }
  }

  async cancel(): Promise<void> {
    const stream = this.#stream;
    // Cleared before waiting, so that a clip arriving meanwhile opens a new stream.
    this.#stream = undefined;
    if (stream) await this.#player.cancelPcmStream(stream.id);
  }

  #open(): Stream {
    count += 1;
    const id = `lab-pcm-${Date.now()}-${count}`;
    const stream: Stream = {
      id,
      ended: this.#player.playPcmStream(id).catch((error: unknown) => {
        stream.failure = { error };
      }),
    };
    return stream;
  }
}
