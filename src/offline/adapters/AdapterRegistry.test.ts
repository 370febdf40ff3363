/*
 * Checks which pipelines the registry accepts, which models it lists for them, and what happens
 * when one adapter can't be created. The pipelines come from `pipelineFor`, and the refusal cases
 * spoil a pipeline that has just passed. The last test builds a registry of its own, with real ids
 * but fake adapters.
 */
import { expect, it } from "vitest";
import { offlinePipelineFor } from "#/testing/labPipeline";
import type { LinguisticPipeline, PipelineStage } from "../contract/pipeline";
import { AdapterRegistry } from "./AdapterRegistry";
import type { OfflineAdapter } from "./adapterContract";
import { createOfflineRegistry, offlineAdapters } from "./offlineAdapters";

const registry = createOfflineRegistry();

const pipelineFor = (code: string) =>
  offlinePipelineFor("typed", { name: code, cultureCode: `${code}-XX`, translationCode: code });

it("lists each model of a pipeline once", () => {
  expect(registry.models(pipelineFor("sv"))).toEqual([
    "small100-int8-litert",
    "supertonic-3-litert",
  ]);
});

it("tells which model doesn't support which language", () => {
  expect(() => registry.models(pipelineFor("zh"))).toThrow(
    expect.objectContaining({
      message: "offline_languageUnsupported",
      languages: ["zh-XX"],
      model: expect.objectContaining({ capability: "synthesizer" }),
    }),
  );
});

/**
 * Builds a function that overwrites fields of one stage in place. The id must exist, since
 * `Object.assign` throws a TypeError on undefined and the test would fail before it reaches its
 * expectation.
 */
const change =
  (id: string, changes: Partial<PipelineStage>) =>
  ({ stages }: LinguisticPipeline) =>
    void Object.assign(
      stages.find((stage) => stage.id === id)!,
      changes,
    );

// The third element is the expected error code. Cases without one expect
// `offline_invalidPipeline`.
it.each<[string, (pipeline: LinguisticPipeline) => unknown, string?]>([
  ["two stages with the same id", change("synthesizer", { id: "translator" })],
  ["an online stage", change("translator", { execution: "online" })],
  ["a missing input", change("translator", { input: "none" })],
  ["audio as a translator's input", change("translator", { input: "replaySynthesizer" })],
  ["a circular dependency", change("sourceSegment", { input: "translator" })],
  ["an unknown adapter", change("translator", { adapter: "none" }), "offline_adapterUnavailable"],
  ["an input as an output", ({ outputs }) => outputs.push("text")],
  ["an unused stage", ({ outputs }) => outputs.splice(outputs.indexOf("replaySynthesizer"), 1)],
])("refuses a pipeline with %s", (_, spoil, code = "offline_invalidPipeline") => {
  const pipeline = pipelineFor("sv");
  // Passing here first shows that the later refusal is due to the change alone.
  registry.validate(pipeline);
  spoil(pipeline);
  expect(() => registry.validate(pipeline)).toThrow(code);
});

it("disposes all adapters if one can't be created", async () => {
  const disposed: string[] = [];
  const failing = new AdapterRegistry(
    Object.fromEntries(
      Object.entries(offlineAdapters).map(([id, { capability, modelIds }]) => {
        const create = async () => {
          // The stages before the synthesizer have their adapters by now, so there is something to
          // dispose.
          if (capability === "synthesizer") throw new Error("offline_modelLoadFailed");
          return { capability, dispose: async () => void disposed.push(id) } as OfflineAdapter;
        };
        return [id, { capability, modelIds, validate: () => {}, create }];
      }),
    ),
  );
  await expect(
    failing.initialize(pipelineFor("sv"), { files: {}, signal: new AbortController().signal }),
  ).rejects.toThrow("offline_modelLoadFailed");
  // The adapters are disposed in the order in which they were created. The synthesizer is absent
  // because its `create` threw before there was an adapter.
  expect(disposed).toEqual(["mlkit-language-id-v1", "small100-int8-litert"]);
});
