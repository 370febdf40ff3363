import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { toPcm } from "#/platform/pcm/samples";
import { AudioInputStream } from "./AudioInputStream";
import { AutomaticTurnResolver } from "./AutomaticTurnResolver";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const sound = (milliseconds: number, loudness: number) =>
  toPcm(
    Array.from({ length: milliseconds * 16 }, (_, index) => (index % 2 ? loudness : -loudness)),
  );

it("ends a turn after so much silence, and never before somebody spoke", () => {
  const resolver = new AutomaticTurnResolver(1000);
  resolver.accept(sound(5000, 0));
  expect([resolver.isSpeaking, resolver.silenceRemainingMs]).toEqual([false, undefined]);
  expect(resolver.accept(sound(90, 0.1)).audio).toHaveLength(80 * 32);
  expect(resolver.accept(sound(985, 0)).hasEnded).toBe(false);
  expect([resolver.isSpeaking, resolver.silenceRemainingMs]).toEqual([true, 40]);
  const last = resolver.accept(sound(500, 0));
  expect([last.hasEnded, last.audio.length, resolver.isSpeaking]).toEqual([true, 40 * 32, false]);
});

it("believes whoever tells speech from noise", () => {
  const resolver = new AutomaticTurnResolver(200);
  resolver.accept(sound(32, 0), true);
  for (let block = 0; block < 6; block += 1) resolver.accept(sound(32, 0.5), false);
  expect(resolver.silenceRemainingMs).toBe(8);
  expect(resolver.accept(sound(32, 0.5), false).hasEnded).toBe(true);
});

it("sends what was heard in order and in time, also what came before anybody took it", async () => {
  const batches: number[] = [];
  let take = () => {};
  const stream = new AudioInputStream(() => {});
  stream.accept(new Uint8Array(7000));
  stream.connect((audio) => {
    batches.push(atob(audio).length);
    return new Promise((resolve) => (take = resolve));
  });
  expect(batches).toEqual([6400]);
  take();
  await vi.advanceTimersByTimeAsync(99);
  expect(batches).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(batches).toEqual([6400, 600]);
  stream.accept(new Uint8Array(1000));
  const flushed = stream.flush();
  take();
  await vi.advanceTimersByTimeAsync(0);
  expect([batches, stream.offsetMs]).toEqual([[6400, 600, 1000], 250]);
  take();
  await flushed;
});

it("gives up when nobody takes half a minute of audio", () => {
  const failures: unknown[] = [];
  const stream = new AudioInputStream((message) => failures.push(message));
  expect(stream.accept(new Uint8Array(960_000))).toBe(true);
  expect([stream.accept(new Uint8Array(2)), stream.accept(new Uint8Array(2))]).toEqual([
    false,
    false,
  ]);
  expect(failures).toEqual(["Audio delivery cannot keep up. Start again."]);
});
