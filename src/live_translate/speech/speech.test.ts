/*
 * Tests the player and the speech turns together with a real voice, while playback, streaming and
 * generation are scripted. Each test builds a device, makes turns from it and one or more players
 * on those turns, then ends sounds by hand. The first group uses a stream that fails by default,
 * so speech arrives through whole generation; the second scripts the stream itself.
 */
import { describe, expect, it, vi } from "vitest";
import { ScriptedPlayback } from "#/platform/audioPlayback/ScriptedPlayback";
import type { SpeechStream, SpeechStreamOptions } from "#/platform/speechStream/types";
import { cancellation } from "#/platform/speechStream/cancellation";
import { createVoice } from "#/platform/voice/voice";
import { GeneratedAudioPlayer } from "./GeneratedAudioPlayer";
import { SpeechTurns } from "./SpeechTurns";

/**
 * Waits for a timer, which lets all pending promise steps run first, including both failed stream
 * tries.
 */
const settle = () => new Promise<void>((resolve) => setTimeout(resolve, 0));

/**
 * Rejects with an ordinary error, not a cancellation, so the turns go on to the whole speech.
 */
const noStream: SpeechStream = {
  play: () => Promise.reject(new Error("no network for that")),
};

/** A device that plays each sound until the test ends it, and a backend that generates speech. */
class Device extends ScriptedPlayback {
  /** In browsers, streaming already requests the whole speech. */
  isBrowser = false;
  /**
   * Records the texts requested as a whole, which shows whether a replay avoided a request.
   */
  generated: string[] = [];
  failures: unknown[] = [];
  readonly voice = createVoice();
  generate = async (text: string) => `/speech/${text}`;

  turns(stream = noStream): SpeechTurns {
    return new SpeechTurns({
      voice: this.voice,
      stream,
      // Reports the start at once, so a player reaches "playingAudio" without waiting for the
      // test.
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

/**
 * The default control is the same for all texts, while the request key changes with the text. This
 * lets a test tell "same control" from "same speech".
 */
const say = (text: string, playbackId = "driver", onPlaybackStart?: () => void) => ({
  playbackId,
  requestKey: `none:es-ES:${text}`,
  text,
  cultureCode: "es-ES",
  onPlaybackStart,
});

describe("generated speech", () => {
  it("plays one text at a time, whichever screen asks, and stops the others without an error", async () => {
    const device = new Device();
    const turns = device.turns();
    const [first, second] = [device.player(turns), device.player(turns)];
    const one = first.play(say("one"));
    await settle();
    // Three more requests, before any of them can start.
    const two = second.play(say("two"));
    const three = first.play(say("three"));
    const four = second.play(say("four"));
    await settle();

    expect(device.heard).toEqual(["/speech/four"]);
    // The highest number of sounds that overlapped, so even a brief overlap during the switches
    // would show.
    expect(device.mostAtOnce).toBe(1);
    // They end in different ways. "one" and "two" were replaced by a later request in their own
    // player. "three" was still the current run of the first player and was cancelled by the
    // shared voice, which is why that player is idle.
    expect(await Promise.all([one, two, three])).toEqual([false, false, false]);
    expect([first.state.get().status, second.state.get().status]).toEqual(["idle", "playingAudio"]);
    device.end();
    expect(await four).toBe(true);
    expect(second.state.get()).toEqual({ status: "idle", activePlaybackId: undefined });
    expect(device.failures).toEqual([]);
  });

  it("doesn't play when it arrives after a stop", async () => {
    const device = new Device();
    let arrive: (source: string) => void = () => {};
    // This generation ignores the abort signal, so the source still arrives after the stop.
    device.generate = () => new Promise((resolve) => (arrive = resolve));
    const player = device.player(device.turns());
    const playing = player.play(say("late"));
    await settle();
    expect(player.state.get()).toEqual({ status: "generatingAudio", activePlaybackId: "driver" });
    await player.stop();
    arrive("/speech/late");
    expect(await playing).toBe(false);
    // An empty list of heard sounds wouldn't prove this, since a sound that started and ended
    // leaves it empty too.
    expect(device.mostAtOnce).toBe(0);
  });

  it("is requested once and then replayed, and requested again if the kept sound is gone", async () => {
    const device = new Device();
    const player = device.player(device.turns());
    // Round one generates the speech, round two replays it. In round three the replay breaks, the
    // key is forgotten, the stream fails twice and the speech is generated again, which makes two
    // generations in three rounds.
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

  it("stops at a second press, and switches to another text of the same control", async () => {
    const device = new Device();
    const player = device.player(device.turns());
    void player.toggle(say("one"));
    await settle();
    // Same control but another request key, so this press plays instead of stopping.
    void player.toggle(say("two"));
    await settle();
    expect(device.heard).toEqual(["/speech/two"]);
    expect(await player.toggle(say("two"))).toBe(false);
    expect(device.heard).toEqual([]);
  });

  it("reports a failure once and becomes idle", async () => {
    const device = new Device();
    device.generate = () => Promise.reject(new Error("refused"));
    const player = device.player(device.turns());
    expect(await player.play(say("no"))).toBe(false);
    expect(device.failures).toEqual([new Error("refused")]);
    expect(player.state.get().status).toBe("idle");
  });

  it("stops when its screen is left, and doesn't start behind another screen", async () => {
    const device = new Device();
    const turns = device.turns();
    const [left, front] = [device.player(turns), device.player(turns)];
    void left.play(say("one"));
    await settle();
    left.leaveFront();
    // Checked without waiting, because leaving must silence the sound within the call itself.
    expect(device.heard).toEqual([]);
    expect(left.state.get().status).toBe("idle");
    void front.play(say("two"));
    await settle();
    // The refused request must not take the voice either, or "two" would stop.
    expect(await left.play(say("three"))).toBe(false);
    expect(device.heard).toEqual(["/speech/two"]);
  });
});

describe("streamed speech", () => {
  it("is tried twice, then requested as a whole; its start is reported once", async () => {
    const device = new Device();
    // Reports a start and then breaks, like a stream that is cut while it can be heard.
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
    // Both stream tries and the whole speech report a start, but the request hears of the first
    // only.
    expect(onStart).toHaveBeenCalledTimes(1);
  });

  it("is tried twice in the browser, too, so that one failed response is no failure", async () => {
    const device = new Device();
    device.isBrowser = true;
    // The first text uses two calls, a failure and a success. The second fails on both of its
    // tries, and with no whole request to fall back on, the last error is reported: four calls,
    // one failure.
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

  it("is replayed without a request, even if it was stopped before its end", async () => {
    const device = new Device();
    // Keeps the sound first and then waits until its turn is aborted, so the speech is stored
    // although it never finishes.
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
    // Another sound in the app stops it.
    device.voice.take();
    // The player wasn't told to stop. It learns of it through the cancellation, which resets the
    // state without counting as a failure.
    expect(await stopped).toBe(false);
    expect(player.state.get().status).toBe("idle");
    void player.play(say("text"));
    await settle();
    // The source comes from the scripted storage, and the single stream call shows that the second
    // play went to the kept sound.
    expect([device.heard, play.mock.calls.length]).toEqual([["/speech/streamed"], 1]);
    expect([device.generated, device.failures]).toEqual([[], []]);
  });
});
