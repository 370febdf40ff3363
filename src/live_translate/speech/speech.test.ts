import { describe, expect, it, vi } from "vitest";
import type { PlaybackOptions } from "#/platform/audioPlayback/types";
import type { SpeechStream, SpeechStreamOptions } from "#/platform/speechStream/types";
import { GeneratedAudioPlayer } from "./GeneratedAudioPlayer";
import { SpeechTurns } from "./SpeechTurns";

const settle = () => new Promise<void>((resolve) => setTimeout(resolve, 0));

const noStream: SpeechStream = {
  play: () => Promise.reject(new Error("no network for that")),
  cancel: async () => {},
  onStarted: () => () => {},
};

/** A device that plays until it is told otherwise, and a backend that makes speech. */
class Device {
  audible: string[] = [];
  generated: string[] = [];
  discarded: string[] = [];
  failures: unknown[] = [];
  mostAudible = 0;
  private readonly ends = new Map<string, (error?: Error) => void>();
  generate = async (text: string) => `/speech/${text}`;

  private begin(sound: string, end: (error?: Error) => void): void {
    this.audible.push(sound);
    this.mostAudible = Math.max(this.mostAudible, this.audible.length);
    this.ends.set(sound, (error) => {
      this.audible = this.audible.filter((other) => other !== sound);
      end(error);
    });
  }

  async end(sound: string, error?: Error) {
    this.ends.get(sound)?.(error);
    await settle();
  }

  turns(stream = noStream): SpeechTurns {
    return new SpeechTurns({
      stream,
      play: (source, { onStarted, onEnded, onError }: PlaybackOptions = {}) => {
        this.begin(String(source), (error) => (error ? onError?.(error) : onEnded?.()));
        onStarted?.();
        return {
          stop: () => {
            this.audible = this.audible.filter((other) => other !== source);
          },
          setSpeed: () => {},
        };
      },
      describeStream: async ({ text }) => ({
        endpoint: "/stream",
        headers: {},
        body: text,
        send: async () => new Response(),
      }),
      generate: ({ text }) => {
        this.generated.push(text);
        return this.generate(text);
      },
      discard: async (source) => void this.discarded.push(source),
      onStreamed: () => {},
    });
  }

  player(turns: SpeechTurns, isInFront = true) {
    const onFailure = (error: unknown) => void this.failures.push(error);
    return new GeneratedAudioPlayer({ turns, getSpeed: () => 1, onFailure }, isInFront);
  }
}

const say = (text: string, playbackId = "driver", onPlaybackStart?: () => void) => ({
  playbackId,
  requestKey: `none:es-ES:${text}`,
  text,
  cultureCode: "es-ES",
  onPlaybackStart,
});

describe("generated speech", () => {
  it("is heard one at a time, whichever screens ask, and the others end quietly", async () => {
    const device = new Device();
    const turns = device.turns();
    const [first, second] = [device.player(turns), device.player(turns)];
    const one = first.play(say("one"));
    await settle();
    // Both before either could begin, and while a third is being made.
    const two = second.play(say("two"));
    const three = first.play(say("three"));
    const four = second.play(say("four"));
    await settle();

    expect(device.audible).toEqual(["/speech/four"]);
    expect(device.mostAudible).toBe(1);
    expect(await Promise.all([one, two, three])).toEqual([false, false, false]);
    expect([first.getState().status, second.getState().status]).toEqual(["idle", "playingAudio"]);
    await device.end("/speech/four");
    expect(await four).toBe(true);
    expect(second.getState()).toEqual({ status: "idle", activePlaybackId: undefined });
    expect(device.failures).toEqual([]);
  });

  it("is not heard when it arrives after a stop", async () => {
    const device = new Device();
    let arrive: (source: string) => void = () => {};
    device.generate = () => new Promise((resolve) => (arrive = resolve));
    const player = device.player(device.turns());
    const playing = player.play(say("late"));
    await settle();
    expect(player.getState()).toEqual({ status: "generatingAudio", activePlaybackId: "driver" });
    await player.stop();
    arrive("/speech/late");
    expect(await playing).toBe(false);
    expect(device.mostAudible).toBe(0);
    expect(device.discarded).toEqual(["/speech/late"]);
  });

  it("is made once for all who hear it to its end, and anew when the kept sound is gone", async () => {
    const device = new Device();
    const player = device.player(device.turns());
    for (const lost of [false, false, true]) {
      const playing = player.play(say("again"));
      await settle();
      if (lost) await device.end("/speech/again", new Error("no such file"));
      await device.end("/speech/again");
      expect(await playing).toBe(true);
    }
    expect(device.generated).toEqual(["again", "again"]);
  });

  it("stops at a second press, and says another text of the same control instead", async () => {
    const device = new Device();
    const player = device.player(device.turns());
    void player.toggle(say("one"));
    await settle();
    void player.toggle(say("two"));
    await settle();
    expect(device.audible).toEqual(["/speech/two"]);
    expect(await player.toggle(say("two"))).toBe(false);
    expect(device.audible).toEqual([]);
  });

  it("tells a failure once and returns to silence", async () => {
    const device = new Device();
    device.generate = () => Promise.reject(new Error("refused"));
    const player = device.player(device.turns());
    expect(await player.play(say("no"))).toBe(false);
    expect(device.failures).toEqual([new Error("refused")]);
    expect(player.getState().status).toBe("idle");
  });

  it("falls silent when its screen is left, and says nothing behind another one", async () => {
    const device = new Device();
    const turns = device.turns();
    const [left, front] = [device.player(turns), device.player(turns)];
    const reported: string[] = [];
    left.reportTo((status) => reported.push(status));
    void left.play(say("one"));
    await settle();
    left.leaveFront();
    expect(device.audible).toEqual([]);
    expect(reported).toEqual(["generatingAudio", "playingAudio", "idle"]);
    void front.play(say("two"));
    await settle();
    expect(await left.play(say("three"))).toBe(false);
    expect(device.audible).toEqual(["/speech/two"]);
  });
});

describe("streamed speech", () => {
  function streamThat(play: (options: SpeechStreamOptions) => Promise<{ generated: boolean }>) {
    let tell: (event: { playbackId: string }) => void = () => {};
    const stream = {
      play: vi.fn((options: SpeechStreamOptions) => {
        tell({ playbackId: "somebody else" });
        tell(options);
        tell(options);
        return play(options);
      }),
      cancel: vi.fn(async () => {}),
      onStarted: (listener: typeof tell) => {
        tell = listener;
        return () => {
          tell = () => {};
        };
      },
    };
    return stream;
  }

  it("is tried twice, then made as a whole; its start is told once", async () => {
    const device = new Device();
    const stream = streamThat(() => Promise.reject(new Error("cut")));
    const onStart = vi.fn();
    const player = device.player(device.turns(stream));
    const playing = player.play(say("text", "driver", onStart));
    await vi.waitFor(() => expect(device.audible).toEqual(["/speech/text"]));
    expect(stream.play).toHaveBeenCalledTimes(2);
    await device.end("/speech/text");
    expect(await playing).toBe(true);
    expect(onStart).toHaveBeenCalledTimes(1);
  });

  it("ends with the cancellation error when it is stopped", async () => {
    const device = new Device();
    const stopped = Object.assign(new Error("native"), { code: "CANCELLED" });
    const turns = device.turns(streamThat(() => Promise.reject(stopped)));
    await expect(turns.playStreamed(say("text"))).rejects.toThrow("STREAMING_TTS_CANCELLED");
    expect(await device.player(turns).play(say("text"))).toBe(false);
    expect([device.generated, device.failures]).toEqual([[], []]);
  });
});
