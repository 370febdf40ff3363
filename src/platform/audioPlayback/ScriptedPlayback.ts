/*
 * Each `play` adds a sound to `playing` and stays pending until the sound is ended or its signal
 * aborts; a signal aborted beforehand rejects at once. `start` and `end` act on the sound that
 * began last, and do nothing when none is playing.
 */
import { cancellation } from "#/platform/speechStream/cancellation";
import type { Play, PlaybackOptions } from "./types";

interface Sound {
  source: string;
  options: PlaybackOptions;
  end: (error?: Error) => void;
}

/** A player whose sounds last until a test ends them. */
export class ScriptedPlayback {
  playing: Sound[] = [];
  /**
   * Never goes down, so a value of 1 proves that no sounds overlapped.
   */
  mostAtOnce = 0;

  play: Play = (source, { signal }, options = {}) =>
    new Promise((resolve, reject) => {
      if (signal.aborted) return reject(cancellation());
      const sound: Sound = {
        source: String(source),
        options,
        end: (error) => {
          this.playing = this.playing.filter((other) => other !== sound);
          if (error) reject(error);
          else resolve();
        },
      };
      signal.addEventListener("abort", () => sound.end(cancellation()));
      this.playing.push(sound);
      this.mostAtOnce = Math.max(this.mostAtOnce, this.playing.length);
    });

  get heard(): string[] {
    return this.playing.map(({ source }) => source);
  }

  start(): void {
    this.playing.at(-1)?.options.onStarted?.();
  }

  end(error?: Error): void {
    this.playing.at(-1)?.end(error);
  }
}
