import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ScriptedPlayback } from "#/platform/audioPlayback/ScriptedPlayback";
import { createVoice } from "#/platform/voice/voice";
import { PhraseSoundPlayer, SCREEN_READER_WAIT_MS, type SoundMeans } from "./PhraseSoundPlayer";
import type { FetchedSound } from "./soundFiles";

/** A player whose sounds start, end and fail when the test says so. */
function setUp(change: Partial<SoundMeans> = {}) {
  const log: string[] = [];
  const device = new ScriptedPlayback();
  let answer: (fetched: FetchedSound) => void = () => {};
  const player = new PhraseSoundPlayer({
    voice: createVoice(),
    play(turn, options) {
      log.push("play");
      return device.play("recording", turn, options);
    },
    isKept: async () => true,
    fetch() {
      log.push("fetch");
      return new Promise((resolve) => (answer = resolve));
    },
    isKnownMissing: () => false,
    isScreenReaderOn: () => false,
    getConsent: async () => true,
    reportFailure: (step) => void log.push(`${step} failed`),
    alertFailure: () => void log.push("alert"),
    alertMissing: () => void log.push("missing"),
    ...change,
  });
  player.tell({
    onTranslationPlayed: () => void log.push("used"),
    onPlayStop: () => void log.push("stopped"),
    onPlaybackFinished: () => void log.push("finished"),
  });
  const settle = () => vi.advanceTimersByTimeAsync(0);
  return {
    player,
    log,
    press: async () => {
      player.playOrStop();
      // People press by chance twice.
      player.playOrStop();
      await settle();
      vi.setSystemTime(Date.now() + 1000);
    },
    answer: (fetched: FetchedSound) => (answer(fetched), settle()),
    start: () => device.start(),
    end: () => (device.end(), settle()),
    fail: () => (device.end(new Error("damaged")), settle()),
    shows: () =>
      Object.entries(player.state.get())
        .filter(([, isSo]) => isSo)
        .map(([name]) => name)
        .join(),
  };
}

const missing = { isKept: async () => false };
const failed: FetchedSound = { outcome: "failed", error: new Error("500") };

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe("a press", () => {
  it("plays what is on the device, and the next one stops it", async () => {
    const { press, start, end, log, shows } = setUp();
    await press();
    expect(shows()).toBe("isLoading,canPlay");
    start();
    expect(shows()).toBe("isPlaying,canPlay");
    await press();
    expect(shows()).toBe("canPlay");
    await press();
    start();
    await end();
    expect(log).toEqual(["used", "play", "stopped", "used", "play", "finished", "stopped"]);
  });

  const kept: FetchedSound = { outcome: "kept" };
  it.each<[string, FetchedSound[], string[], string]>([
    ["fetches what is missing, and plays it", [kept], ["play"], "isLoading,canPlay"],
    ["asks again after one failure", [failed, kept], ["fetch", "play"], "isLoading,canPlay"],
    ["finds out that there is no recording", [{ outcome: "none" }], [], ""],
    ["tells that it can't be had", [failed, failed], ["fetch", "fetch failed", "alert"], "canPlay"],
  ])("%s", async (_case, answers, expected, shown) => {
    const { press, answer, log, shows } = setUp(missing);
    await press();
    await press();
    for (const fetched of answers) await answer(fetched);
    expect(log).toEqual(["used", "fetch", ...expected]);
    expect(shows()).toBe(shown);
  });

  it("tells after 8 seconds that it can't be had, however many tries were made", async () => {
    const { press, answer, log, shows } = setUp(missing);
    await press();
    await vi.advanceTimersByTimeAsync(5000);
    await answer(failed);
    await vi.advanceTimersByTimeAsync(3000);
    expect([log.at(-1), shows()]).toEqual(["alert", "canPlay"]);
  });

  it("doesn't ask again once it was told that it can't be had", async () => {
    const { press, answer, log } = setUp(missing);
    await press();
    await vi.advanceTimersByTimeAsync(8000);
    await answer(failed);
    expect(log).toEqual(["used", "fetch", "fetch failed", "alert"]);
  });

  it("fetches a damaged file anew, once", async () => {
    const { press, fail, answer, log } = setUp();
    await press();
    await fail();
    await answer({ outcome: "kept" });
    await fail();
    expect(log.slice(1)).toEqual(["play", "load failed", "fetch", "play", "load failed", "alert"]);
  });

  it("ends the sound of another phrase, also one that is still being fetched", async () => {
    const voice = createVoice();
    const [first, second] = [setUp({ ...missing, voice }), setUp({ voice })];
    await first.press();
    await second.press();
    await first.answer({ outcome: "kept" });
    expect(first.log).toEqual(["used", "fetch", "stopped"]);
    second.start();
    voice.silence();
    expect(second.shows()).toBe("canPlay");
  });

  it("waits until the screen reader has spoken, the last press longest", async () => {
    const { press, log } = setUp({ isScreenReaderOn: () => true });
    await press();
    await vi.advanceTimersByTimeAsync(SCREEN_READER_WAIT_MS - 100);
    await press();
    await vi.advanceTimersByTimeAsync(SCREEN_READER_WAIT_MS - 100);
    expect(log).toEqual([]);
    await vi.advanceTimersByTimeAsync(100);
    expect(log).toEqual(["used", "play"]);
  });
});

it.each<[string, Partial<SoundMeans>]>([
  ["the screen reader", { isScreenReaderOn: () => true }],
  [
    "consent",
    { getConsent: () => new Promise((resolve) => setTimeout(() => resolve(true), 1000)) },
  ],
  [
    "the look for the file",
    { isKept: () => new Promise((resolve) => setTimeout(() => resolve(true), 1000)) },
  ],
])("a start that waits for %s is called off with the screen", async (_case, means) => {
  const { player, press, log } = setUp(means);
  await press();
  player.leave();
  await vi.advanceTimersByTimeAsync(5000);
  expect(log).not.toContain("play");
  expect(player.state.get()).toEqual({ isPlaying: false, isLoading: false, canPlay: true });
});

it.each<[string, Partial<SoundMeans>, string[]]>([
  ["what is on the device", {}, ["used", "play"]],
  ["what has to be fetched, and shows that it comes", missing, ["used", "fetch"]],
  ["nothing without consent", { getConsent: async () => false }, []],
])("plays by itself: %s", async (_case, means, expected) => {
  const { player, log, shows } = setUp(means);
  void player.autoplay();
  await vi.advanceTimersByTimeAsync(0);
  expect(log).toEqual(expected);
  expect(shows()).toBe(expected.length > 0 ? "isLoading,canPlay" : "canPlay");
});

it.each<[string, FetchedSound, string]>([
  ["doesn't blame the line", failed, ""],
  ["finds out that it was recorded since", { outcome: "kept" }, "canPlay"],
])("a phrase known to have no recording %s", async (_case, fetched, shown) => {
  const { player, answer, log, shows } = setUp({ ...missing, isKnownMissing: () => true });
  void player.prepare();
  void player.autoplay();
  await vi.advanceTimersByTimeAsync(0);
  await answer(fetched);
  expect(log).toEqual(["fetch"]);
  expect(shows()).toBe(shown);
});
