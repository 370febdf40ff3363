/*
 * Checks how long texts are cut and put together again, and when the model is left out. The
 * scripted model makes each call visible by its angle brackets, so the expected strings show where
 * the text was cut.
 */
import { expect, it, vi } from "vitest";
import { publishModelLoading } from "#/testing/publishModelLoading";
import { ScriptedInference } from "../inference/ScriptedInference";
import { Small100 } from "./Small100";

const module = vi.hoisted(() => ({ inference: null as unknown }));
vi.mock("#/platform/inference", () => module);
publishModelLoading();

/** The model takes `limit` letters at most, and puts each translation in angle brackets. */
async function translatorFor(limit: number) {
  const scripted = new ScriptedInference();
  module.inference = scripted;
  scripted.answers.translate = ({ text }: { text: string }) => {
    if (text.length > limit) throw new Error("offline_inputTooLarge");
    // The space at the end shows that the edges of the parts are trimmed when they are joined.
    return JSON.stringify(`<${text}> `);
  };
  const { signal } = new AbortController();
  const adapter = await Small100.create({ files: {}, signal });
  return (text: string, source = "en-US", target = "es-ES") =>
    adapter.translate(text, { source, target }, signal);
}

// With a limit of 2, `ab cd ef gh` is halved into `ab cd` and `ef gh`, and each of these again. An
// emoji takes two UTF-16 units, so the last case fits one per part and must not be cut inside a
// pair.
it.each([
  ["between sentences", "It hurts. Where? Here.", 16, "<It hurts.> <Where? Here.>"],
  ["between paragraphs", "It hurts\n\nMy back", 10, "<It hurts>\n\n<My back>"],
  ["between words near the middle", "No. It hurts a lot here", 14, "<No. It hurts> <a lot here>"],
  ["again and again", "ab cd ef gh", 2, "<ab> <cd> <ef> <gh>"],
  [
    "between letters where there is nothing else",
    "\u{1F600}\u{1F601}",
    2,
    "<\u{1F600}> <\u{1F601}>",
  ],
])("translates a long text in parts, cut %s", async (_, text, limit, translation) => {
  const translate = await translatorFor(limit);
  expect((await translate(text)).trim()).toBe(translation);
});

it("calls the model only for supported languages that differ", async () => {
  // A limit of 0 makes the model refuse any text, so an unchanged text proves that it wasn't
  // called.
  const translate = await translatorFor(0);
  expect(await translate("Colour", "en-GB", "en-US")).toBe("Colour");
  expect(await translate(" \n")).toBe(" \n");
  // A single letter can't be cut further, so the model's own error comes through.
  await expect(translate("a")).rejects.toThrow("offline_inputTooLarge");
  // The languages are checked even if the text is empty and both are the same.
  await expect(translate("", "mt", "mt")).rejects.toThrow("offline_languageUnsupported");
});
