import { expect, it } from "vitest";
import { offlinePipelineFor } from "#/testing/labPipeline";
import type { LinguisticPipeline, PipelineStage } from "../contract/pipeline";
import { AdapterRegistry } from "./AdapterRegistry";
import type { OfflineAdapter } from "./adapterContract";
import { createOfflineRegistry, offlineAdapters } from "./offlineAdapters";

const registry = createOfflineRegistry();

const pipelineFor = (code: string) =>
  offlinePipelineFor("typed", { name: code, cultureCode: `${code}-XX`, translationCode: code });

it("names the models of a pipeline once each", () => {
  expect(registry.models(pipelineFor("sv"))).toEqual([
    "small100-int8-litert",
    "supertonic-3-litert",
  ]);
});

it("says which model lacks which language", () => {
  expect(() => registry.models(pipelineFor("zh"))).toThrow(
    expect.objectContaining({
      message: "offline_languageUnsupported",
      languages: ["zh-XX"],
      model: expect.objectContaining({ capability: "synthesizer" }),
    }),
  );
});

const change =
  (id: string, changes: Partial<PipelineStage>) =>
  ({ stages }: LinguisticPipeline) =>
    void Object.assign(
      stages.find((stage) => stage.id === id)!,
      changes,
    );

it.each<[string, (pipeline: LinguisticPipeline) => unknown, string?]>([
  ["two stages of one name", change("synthesizer", { id: "translator" })],
  ["work for the backend", change("translator", { execution: "online" })],
  ["a source that isn't there", change("translator", { input: "nobody" })],
  ["speech for a text's translator", change("translator", { input: "replaySynthesizer" })],
  ["a circle", change("sourceSegment", { input: "translator" })],
  ["an unknown adapter", change("translator", { adapter: "none" }), "offline_adapterUnavailable"],
  ["an input as output", ({ outputs }) => outputs.push("text")],
  ["work for nothing", ({ outputs }) => outputs.splice(outputs.indexOf("replaySynthesizer"), 1)],
])("refuses a pipeline with %s", (_, spoil, code = "offline_invalidPipeline") => {
  const pipeline = pipelineFor("sv");
  registry.validate(pipeline);
  spoil(pipeline);
  expect(() => registry.validate(pipeline)).toThrow(code);
});

it("keeps no adapter when one can't be made", async () => {
  const disposed: string[] = [];
  const failing = new AdapterRegistry(
    Object.fromEntries(
      Object.entries(offlineAdapters).map(([id, { capability, modelIds }]) => {
        const create = async () => {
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
  expect(disposed).toEqual(["mlkit-language-id-v1", "small100-int8-litert"]);
});
