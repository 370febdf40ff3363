import { describe, expect, it, vi } from "vitest";
import { ScriptedPlayback } from "#/platform/audioPlayback/ScriptedPlayback";
import type { SpeechStream, SpeechStreamOptions } from "#/platform/speechStream/types";
import { cancellation } from "#/platform/speechStream/cancellation";
import { createVoice } from "#/platform/voice/voice";
import { GeneratedAudioPlayer } from "./GeneratedAudioPlayer";
import { SpeechTurns } from "./SpeechTurns";

const settle = () => new Promise<void>((resolve) => setTimeout(resolve, 0));

const noStream: SpeechStream = {
  play: () => Promise.reject(new Error("no network for that")),
};

/** A device that plays until it is told otherwise, and a backend that makes speech. */
class Device extends ScriptedPlayback {
  /** Where streaming asks for the whole speech anyway. */
  isBrowser = false;
  generated: string[] = [];
  failures: unknown[] = [];
  readonly voice = createVoice();
  generate = async (text: string) => `/speech/${text}`;

  turns(stream = noStream): SpeechTurns {
    return new SpeechTurns({
      voice: this.voice,
      stream,
      play: (source, turn, options) => {
        const played = this.play(source, turn, options);
        options?.onStarted?.();
        return played;
      },
      sounds: { keep: async () => "/speech/streamed", remove: async () => {} },
      describe: () => ({
        send: async () => new Response(),
        describe: async () => ({ endpoint: "/stream", headers: {}, body: "" }),
      }),
      generate: this.isBrowser
        ? undefined
        : ({ text }) => {
            this.generated.push(text);
            return this.generate(text);
          },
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

    expect(device.heard).toEqual(["/speech/four"]);
    expect(device.mostAtOnce).toBe(1);
    expect(await Promise.all([one, two, three])).toEqual([false, false, false]);
    expect([first.state.get().status, second.state.get().status]).toEqual(["idle", "playingAudio"]);
    device.end();
    expect(await four).toBe(true);
    expect(second.state.get()).toEqual({ status: "idle", activePlaybackId: undefined });
    expect(device.failures).toEqual([]);
  });

  it("is not heard when it arrives after a stop", async () => {
    const device = new Device();
    let arrive: (source: string) => void = () => {};
    device.generate = () => new Promise((resolve) => (arrive = resolve));
    const player = device.player(device.turns());
    const playing = player.play(say("late"));
    await settle();
    expect(player.state.get()).toEqual({ status: "generatingAudio", activePlaybackId: "driver" });
    await player.stop();
    arrive("/speech/late");
    expect(await playing).toBe(false);
    expect(device.mostAtOnce).toBe(0);
  });

  it("is made once for all who hear it to its end, and anew when the kept sound is gone", async () => {
    const device = new Device();
    const player = device.player(device.turns());
    for (const lost of [false, false, true]) {
      const playing = player.play(say("again"));
      await settle();
      if (lost) {
        device.end(new Error("no such file"));
        await settle();
      }
      device.end();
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
    expect(device.heard).toEqual(["/speech/two"]);
    expect(await player.toggle(say("two"))).toBe(false);
    expect(device.heard).toEqual([]);
  });

  it("tells a failure once and returns to silence", async () => {
    const device = new Device();
    device.generate = () => Promise.reject(new Error("refused"));
    const player = device.player(device.turns());
    expect(await player.play(say("no"))).toBe(false);
    expect(device.failures).toEqual([new Error("refused")]);
    expect(player.state.get().status).toBe("idle");
  });

  it("falls silent when its screen is left, and says nothing behind another one", async () => {
    const device = new Device();
    const turns = device.turns();
    const [left, front] = [device.player(turns), device.player(turns)];
    void left.play(say("one"));
    await settle();
    left.leaveFront();
    expect(device.heard).toEqual([]);
    expect(left.state.get().status).toBe("idle");
    void front.play(say("two"));
    await settle();
    expect(await left.play(say("three"))).toBe(false);
    expect(device.heard).toEqual(["/speech/two"]);
  });
});

describe("streamed speech", () => {
  it("is tried twice, then made as a whole; its start is told once", async () => {
    const device = new Device();
    const play = vi.fn(async ({ onStarted }: SpeechStreamOptions) => {
      onStarted();
      throw new Error("cut");
    });
    const onStart = vi.fn();
    const player = device.player(device.turns({ play }));
    const playing = player.play(say("text", "driver", onStart));
    await vi.waitFor(() => expect(device.heard).toEqual(["/speech/text"]));
    expect(play).toHaveBeenCalledTimes(2);
    device.end();
    expect(await playing).toBe(true);
    expect(onStart).toHaveBeenCalledTimes(1);
  });

  it("is tried twice in the browser too, where one failed answer silences nobody", async () => {
    const device = new Device();
    device.isBrowser = true;
    const play = vi
      .fn<SpeechStream["play"]>()
      .mockRejectedValueOnce(new Error("500"))
      .mockResolvedValueOnce({ generated: true })
      .mockRejectedValue(new Error("500"));
    const player = device.player(device.turns({ play }));
    expect(await player.play(say("text"))).toBe(true);
    expect(await player.play(say("other"))).toBe(false);
    expect([play.mock.calls.length, device.failures.length]).toEqual([4, 1]);
  });

  it("is heard again without asking, also when it was stopped before its end", async () => {
    const device = new Device();
    const play = vi.fn<SpeechStream["play"]>(async ({ keep }, { signal }) => {
      await keep(new Uint8Array(1));
      await new Promise((_, reject) =>
        signal.addEventListener("abort", () => reject(cancellation())),
      );
      return { generated: true };
    });
    const player = device.player(device.turns({ play }));
    const stopped = player.play(say("text"));
    await settle();
    // Whatever else is heard in the app.
    device.voice.take();
    expect(await stopped).toBe(false);
    expect(player.state.get().status).toBe("idle");
    void player.play(say("text"));
    await settle();
    expect([device.heard, play.mock.calls.length]).toEqual([["/speech/streamed"], 1]);
    expect([device.generated, device.failures]).toEqual([[], []]);
  });
});
