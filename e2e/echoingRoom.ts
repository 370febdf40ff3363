/*
 * Replaces two browser functions so that sound played through Web Audio returns as microphone
 * input. Each context's output goes through a stream into one shared context, whose stream the
 * page receives as its microphone.
 */
import type { Page } from "@playwright/test";

/** Connects the page's microphone to the page's own sound, and to nothing else. Call it before the page is opened. */
export async function hearOwnSounds(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const room = new AudioContext();
    const air = room.createMediaStreamDestination();
    const loudspeakers = new WeakMap<BaseAudioContext, AudioNode>();
    // Kept before the replacement below, which would otherwise call itself without end.
    const { connect } = AudioNode.prototype;
    const join = (from: AudioNode, to: AudioNode) => Reflect.apply(connect, from, [to]);

    function loudspeakerOf(context: AudioContext): AudioNode {
      const known = loudspeakers.get(context);
      if (known) return known;
      const loudspeaker = context.createMediaStreamDestination();
      loudspeakers.set(context, loudspeaker);
      // Nodes of different contexts can't be connected directly, so a stream carries the sound
      // across.
      join(room.createMediaStreamSource(loudspeaker.stream), air);
      return loudspeaker;
    }
    AudioNode.prototype.connect = function (this: AudioNode, ...to: unknown[]) {
      if (to[0] === this.context.destination)
        join(this, loudspeakerOf(this.context as AudioContext));
      return Reflect.apply(connect, this, to);
    } as typeof connect;
    // Each caller gets a copy, so stopping it doesn't end the sound for the next.
    navigator.mediaDevices.getUserMedia = async () => air.stream.clone();
  });
}
