import type { Loudspeaker, SoundStream } from "#/platform/loudspeaker/types";
import { joinBytes } from "#/platform/pcm/frames";
import { BYTES_PER_SAMPLE, fromPcm } from "#/platform/pcm/samples";
import { cancellation } from "#/platform/speechStream/cancellation";
import type { Voice, VoiceTurn } from "#/platform/voice/voice";
import type { PcmPlayback } from "./types";

const RATE = 24_000;

interface PcmStream {
  sound: Promise<SoundStream>;
  turn: VoiceTurn;
  /** The first byte of a sample whose second byte is still to come. */
  rest: Uint8Array;
  finish: () => void;
}

/** Plays streamed PCM, for builds without the native module. */
export class PcmStreams implements PcmPlayback {
  readonly #streams = new Map<string, PcmStream>();

  constructor(
    private readonly loudspeaker: Pick<Loudspeaker, "open">,
    private readonly voice: Pick<Voice, "take">,
  ) {}

  async playPcmStream(streamId: string): Promise<void> {
    const turn = this.voice.take();
    const sound = this.loudspeaker.open(RATE, 1, turn);
    try {
      await new Promise<void>((finish, reject) => {
        sound.catch(reject);
        turn.signal.addEventListener("abort", () => finish());
        this.#streams.set(streamId, { sound, turn, rest: new Uint8Array(0), finish });
      });
      await (await sound).finish();
      // Another sound took the loudspeaker, such as a call or an alarm.
      if (turn.signal.aborted && this.#streams.has(streamId)) throw cancellation();
    } finally {
      this.#streams.delete(streamId);
      turn.end();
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
    this.#streams.delete(streamId);
    stream?.turn.end();
  }

  #find(streamId: string): PcmStream {
    const stream = this.#streams.get(streamId);
    if (!stream) throw new Error("There is no such stream of sound");
    return stream;
  }
}
