/*
 * Checks that the engine refuses a model with a spoiled file, and that a model opened earlier
 * keeps working. Each case opens the intact files, spoils one, expects the second `open` to fail,
 * and then runs, cancels and closes with the first handle.
 */
import { beforeEach, expect, it } from "vitest";
import { files } from "#/platform/files";
import { standInBytes } from "../standInBytes";
import { createStandInEngine } from "./engine";

const id = "small100-int8-litert";
const description = "/models/encoder.tflite";
const filled = "/models/decoder.tflite";
/**
 * The order matters: the engine parses the first entry as the description and compares the other
 * with generated bytes.
 */
const modelFiles = { [`${id}/encoder.tflite`]: description, [`${id}/decoder.tflite`]: filled };
const whole = standInBytes(`${id}/decoder.tflite`, 5000);

beforeEach(async () => {
  await files.write(description, '{"sentences":[{"en":["Yes."],"es":["Sí."]}]}');
  await files.write(filled, whole);
});

it.each<[string, () => Promise<void>]>([
  ["a missing file", () => files.remove(filled)],
  ["a changed file", () => files.write(filled, whole.with(4000, whole[4000]! ^ 1))],
  ["an empty file", () => files.write(filled, "")],
  ["half a description", () => files.write(description, '{"sentences":[')],
])("loads no model with %s", async (_, spoil) => {
  const engine = createStandInEngine();
  const handle = await engine.open(id, modelFiles, "{}");
  await spoil();
  await expect(engine.open(id, modelFiles, "{}")).rejects.toThrow("offline_modelLoadFailed");

  const yes = JSON.stringify({ text: "yes", source: "en", target: "es" });
  expect(await engine.run(handle, "1", "translate", yes)).toBe('"Sí."');
  // Not awaited, because `run` pauses once before it reaches the model, and the cancel has to
  // arrive within that pause.
  const stopped = engine.run(handle, "2", "translate", yes);
  engine.cancel(handle, "2");
  await expect(stopped).rejects.toThrow("offline_cancelled");
  await engine.close(handle);
  await expect(engine.run(handle, "3", "translate", yes)).rejects.toThrow();
});
