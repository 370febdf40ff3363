import type { Loudspeaker, SoundStream } from "#/platform/loudspeaker/types";
import { joinBytes } from "#/platform/pcm/frames";
import { BYTES_PER_SAMPLE, fromPcm } from "#/platform/pcm/samples";
import type { PcmPlayback } from "./types";

const RATE = 24_000;

interface PcmStream {
  sound: Promise<SoundStream>;
  /** Half a sample, which waits for its other half. */
  rest: Uint8Array;
  finish: () => void;
  cancel: () => void;
}

/** Plays PCM with the parts that every build has. */
export class PcmStreams implements PcmPlayback {
  readonly #streams = new Map<string, PcmStream>();
  readonly #loudspeaker: Pick<Loudspeaker, "open">;

  constructor(loudspeaker: Pick<Loudspeaker, "open">) {
    this.#loudspeaker = loudspeaker;
  }

  async playPcmStream(streamId: string): Promise<void> {
    const sound = this.#loudspeaker.open(RATE, 1);
    try {
      const isFinished = await new Promise<boolean>((resolve, reject) => {
        sound.catch(reject);
        this.#streams.set(streamId, {
          sound,
          rest: new Uint8Array(0),
          finish: () => resolve(true),
          cancel: () => resolve(false),
        });
      });
      if (isFinished) await (await sound).finish();
    } finally {
      this.#streams.delete(streamId);
      sound.then(
        (opened) => opened.stop(),
        () => {},
      );
    }
  }

  async appendPcmStream(streamId: string, bytes: Uint8Array): Promise<void> {
    const stream = this.#find(streamId);
    const sound = await stream.sound;
    const pcm = joinBytes([stream.rest, bytes]);
    const whole = pcm.length - (pcm.length % BYTES_PER_SAMPLE);
    stream.rest = pcm.slice(whole);
    sound.write(fromPcm(pcm.subarray(0, whole)));
  }

  async finishPcmStream(streamId: string): Promise<void> {
    const stream = this.#find(streamId);
    await stream.sound;
    stream.finish();
  }

  async cancelPcmStream(streamId: string): Promise<void> {
    const stream = this.#streams.get(streamId);
    stream?.cancel();
    // It may be playing out already, or never have opened.
    await stream?.sound.then(
      (sound) => sound.stop(),
      () => {},
    );
  }

  #find(streamId: string): PcmStream {
    const stream = this.#streams.get(streamId);
    if (!stream) throw new Error("There is no such stream of sound");
    return stream;
  }
}
