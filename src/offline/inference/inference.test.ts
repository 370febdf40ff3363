import { beforeEach, expect, it, vi } from "vitest";
import { Deferred } from "#/platform/scheduling/Deferred";
import { publishModelLoading } from "#/testing/publishModelLoading";
import { NativeInference } from "./NativeInference";
import { ScriptedInference } from "./ScriptedInference";
import { open, preload } from "./sharedInference";

const module = vi.hoisted(() => ({ inference: null as unknown }));
vi.mock("#/platform/inference", () => module);

let scripted: ScriptedInference;
const store = publishModelLoading();

beforeEach(() => {
  scripted = new ScriptedInference();
  module.inference = scripted;
});

const files = { "ear/a": "/models/ear/a" };
const ear = { adapterId: "ear", files };
const signal = () => new AbortController().signal;
/** Waits until all pending callbacks have run. */
const settle = () => new Promise((resolve) => setTimeout(resolve));

it("rejects a cancelled request, even if its answer arrives", async () => {
  const answer = new Deferred<string>();
  scripted.answers.translate = () => answer.promise;
  const model = await NativeInference.openDedicated(ear, signal());
  const stop = new AbortController();
  const text = model.run("translate", { text: "", source: "en", target: "es" }, stop.signal);
  stop.abort();
  answer.resolve('"Hola"');
  await expect(text).rejects.toThrow("offline_cancelled");
  expect(scripted.calls).toEqual(["open ear", "ear 1 translate", "cancel ear 1"]);
  await model.dispose();
});

it("closes a model once, after its last request", async () => {
  const answers = [new Deferred<string>(), new Deferred<string>()];
  let asked = 0;
  scripted.answers.pause = () => answers[asked++]!.promise;
  const model = await NativeInference.openDedicated(ear, signal());
  const requests = [model.run("pause", {}), model.run("pause", {})];
  const ends = Promise.allSettled(requests);
  expect(model.dispose()).toBe(model.dispose());
  answers[0]!.resolve("[]");
  await settle();
  expect(scripted.calls.slice(3)).toEqual(["cancel ear 1", "cancel ear 1"]);
  expect(store.getState().modelLoading).not.toEqual({});
  answers[1]!.reject(new Error("stopped"));
  await model.dispose();
  expect(scripted.calls.slice(5)).toEqual(["close ear 1"]);
  expect(store.getState().modelLoading).toEqual({});
  for (const end of await ends)
    expect(end).toMatchObject({ reason: { message: "offline_cancelled" } });
});

it("cancels a model that is loading, and closes it", async () => {
  const loaded = new Deferred();
  scripted.onOpen = () => loaded.promise;
  const stop = new AbortController();
  const model = open(ear, stop.signal);
  await settle();
  stop.abort();
  loaded.resolve();
  await expect(model).rejects.toThrow("offline_cancelled");
  expect(scripted.calls).toEqual([
    "open ear",
    expect.stringMatching(/^cancel opening:\d+:\d+$/),
    "close ear 1",
  ]);
  expect(store.getState().modelLoading).toEqual({});
});

it("lends an exclusive model to one caller at a time, and resets it in between", async () => {
  const shared = preload({ adapterId: "ear", files, signal: signal(), exclusive: true });
  const first = await open(ear, signal());
  const [impatient, second, third] = [new AbortController(), signal(), signal()];
  const taken: string[] = [];
  const left = open(ear, impatient.signal);
  const next = open({ ...ear, options: { languages: ["en-US"] } }, second);
  const last = open(ear, third).then(() => taken.push("last"));
  await settle();
  impatient.abort();
  await expect(left).rejects.toThrow("offline_cancelled");
  expect(scripted.calls).toEqual(["open ear", "ear 1 reset"]);

  await first.dispose();
  const model = await next;
  await settle();
  expect(taken).toEqual([]);
  expect(scripted.calls.slice(2)).toEqual(["ear 1 reset", "ear 1 configure"]);

  const closed = shared.close();
  await expect(last).rejects.toThrow("offline_cancelled");
  expect(scripted.calls).not.toContain("close ear 1");
  await model.dispose();
  await closed;
  expect(scripted.calls.at(-1)).toBe("close ear 1");
});

it.each([
  ["the same files", { "ear/a": "/models/ear/a", "voice/b": "/b" }, 1],
  ["another revision", { "ear/a": "/models/ear/2/a" }, 2],
  ["files of other models", { "voice/b": "/b" }, 2],
])("borrows a loaded model only if its files match: %s", async (_, wanted, opened) => {
  const shared = preload({ adapterId: "ear", files, signal: signal() });
  const model = await open({ ...ear, files: wanted }, signal());
  expect(scripted.calls.filter((call) => call === "open ear")).toHaveLength(opened);
  await model.dispose();
  await shared.close();
});

it("reports why a model can't be loaded, and loads it again at the next call", async () => {
  scripted.onOpen = () =>
    Promise.reject(Object.assign(new Error("-11"), { code: "offline_modelIncompatible" }));
  const shared = preload({ adapterId: "ear", files, signal: signal() });
  await expect(shared.ready).rejects.toThrow("offline_modelIncompatible");
  expect(store.getState().modelLoading.ear?.errorCode).toBe("offline_modelIncompatible");
  scripted.onOpen = () => {};
  const model = await open(ear, signal());
  expect(store.getState().modelLoading.ear?.errorCode).toBeUndefined();
  await model.dispose();
});

const result = {
  resultId: "1",
  revision: 1,
  text: "a",
  language: "en",
  final: true,
  offsetMs: 0,
  durationMs: 20,
};
it.each([
  ["process", "no JSON"],
  ["process", { speech: 1 }],
  ["append", [{ ...result, revision: 0 }]],
  ["append", [{ ...result, offsetMs: null }]],
  ["append", result],
  ["translate", null],
  ["synthesize", ["AAA=", 1]],
  ["detect", { score: 1 }],
] as const)("takes no answer to %s that can't be used: %j", async (operation, answer) => {
  scripted.answers[operation] = () => answer;
  const model = await NativeInference.openDedicated(ear, signal());
  await expect(model.run(operation, {} as never)).rejects.toThrow("offline_processingFailed");
  await model.dispose();
});
