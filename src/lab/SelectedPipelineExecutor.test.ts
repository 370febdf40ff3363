import { expect, it } from "vitest";
import type { LinguisticPipeline } from "#/offline/contract/pipeline";
import { labSettings } from "#/testing/labPipeline";
import { offlinePipeline, onlinePipeline } from "./pipelines/conversationPipeline";
import { ScriptedExecutor } from "./ScriptedExecutor";
import { SelectedPipelineExecutor } from "./SelectedPipelineExecutor";

const settings = labSettings();
const opening = (pipeline: LinguisticPipeline) => ({
  settings,
  pipeline,
  onTranscription() {},
  onFailure() {},
  resolveTranscription: <T>(result: T) => result,
});

it("runs each session where its pipeline wants it, one at a time", async () => {
  const made: string[] = [];
  const scripted = new ScriptedExecutor();
  const make = (where: string) => () => {
    made.push(where);
    return scripted;
  };
  const executor = new SelectedPipelineExecutor({ online: make("hub"), offline: make("device") });
  const online = onlinePipeline(settings, "typed");
  const offline = offlinePipeline(settings, "typed");
  const session = await executor.initializeSession(opening(online));
  await expect(executor.initializeSession(opening(offline))).rejects.toThrow("sessionActive");

  let close = () => {};
  scripted.onClose = () => new Promise((resolve) => (close = resolve));
  const cancelled = executor.cancelSession(session);
  await expect(executor.initializeSession(opening(offline))).rejects.toThrow("sessionActive");
  expect(() => executor.submitInput(session, { inputId: "text", value: { text: "" } })).toThrow();
  close();
  await cancelled;

  let open = () => {};
  scripted.onOpen = () => new Promise((resolve) => (open = resolve));
  const opened = expect(executor.initializeSession(opening(offline))).rejects.toThrow();
  const ended = executor.cancelSession();
  close();
  open();
  await Promise.all([opened, ended]);
  expect([made, scripted.opening]).toEqual([["hub", "device"], undefined]);

  const mixed = { ...online, stages: [...online.stages, ...offline.stages] };
  await expect(executor.initializeSession(opening(mixed))).rejects.toThrow("invalidPipeline");
});
