import { beforeEach, expect, it } from "vitest";
import { createAudioOwnership, type AudioSession } from "./audioSession";

let events: string[];
let sessions: Record<"a" | "b", AudioSession>;
let failing: Set<string>;

beforeEach(() => {
  events = [];
  failing = new Set();
  const create = createAudioOwnership();
  const session = (name: "a" | "b") =>
    create(async () => {
      const { a, b } = sessions;
      events.push(`clean ${name}, current: ${a.isCurrent() || b.isCurrent()}`);
      await Promise.resolve();
      if (failing.has(name)) throw new Error(`clean-up of ${name}`);
    });
  sessions = { a: session("a"), b: session("b") };
});

const owner = () => (["a", "b"] as const).filter((name) => sessions[name].isCurrent()).join();

it("cleans up after the former owner before the next one starts, but not when an owner acquires again", async () => {
  const { a, b } = sessions;
  await a.acquire();
  await a.acquire(() => events.push(`again, owner ${owner()}`));
  await b.acquire(() => events.push(`b uses it, owner ${owner()}`));
  expect(events).toEqual(["again, owner a", "clean a, current: false", "b uses it, owner b"]);
  expect(await a.run(() => "heard")).toBeUndefined();
  expect(await b.run(() => "heard")).toBe("heard");
  await a.release();
  await b.release(() => false);
  expect(owner()).toBe("b");
  await b.release();
  expect(owner()).toBe("");
});

it("leaves the audio without an owner when a clean-up fails, so that the next try succeeds", async () => {
  const { a, b } = sessions;
  failing.add("a");
  await a.acquire();
  await expect(b.acquire(() => events.push("used"))).rejects.toThrow("clean-up of a");
  expect(owner()).toBe("");
  await b.acquire();
  expect([owner(), events]).toEqual(["b", ["clean a, current: false"]]);

  await a.acquire();
  await expect(a.release()).rejects.toThrow("clean-up of a");
  expect(owner()).toBe("");
});

it("cleans up after a failed task, and rejects with the task's own error", async () => {
  const { a, b } = sessions;
  failing.add("b");
  const failed = b.acquire(() => Promise.reject(new Error("no microphone")));
  const next = a.acquire(() => events.push("a uses it"));
  await expect(failed).rejects.toThrow("no microphone");
  await next;
  expect(events).toEqual(["clean b, current: false", "a uses it"]);
  expect(owner()).toBe("a");
});
