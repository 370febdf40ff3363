/*
 * Tests the speech parts directly, without a server: real voices and the tone that replaces them,
 * the detection of silence, the sound cache and the scripted utterances. Sounds are compared as
 * WAV bytes, so sizes and header offsets matter.
 */
import { expect, it } from "vitest";
import { toWav } from "../../src/platform/pcm/wav";
import { SoundStore } from "./soundStore";
import { createSpeech } from "./speech";
import { createUtterances } from "./utterances";
import { samplesOf } from "./wav";

// Generating speech can take many seconds on a busy machine.
it("speaks with a real voice, for Somali with a similar one, and otherwise returns a tone", async () => {
  const speech = createSpeech({ tonesOnly: false });
  const text = "Where does it hurt?";
  const [english, spanish, somali, dari, none] = await Promise.all(
    ["en-US", "es-MX", "so-SO", "fa-AF", "qq-QQ"].map((culture) => speech.speak(text, culture)),
  );
  const theTone = await createSpeech({ tonesOnly: true }).speak(text, "en-US");
  // The tone depends on the text, not the language, so it equals the one made for English.
  expect(none).toEqual(theTone);
  // 19 characters at 60 ms each are 1140 ms, and 16,000 samples of two bytes per second make 32
  // bytes per millisecond: 36,480 bytes.
  expect(samplesOf(theTone)).toHaveLength(text.length * 60 * 32);
  for (const spoken of [english!, spanish!, somali!, dari!]) {
    expect(spoken.readUInt32LE(24)).toBe(22050);
    expect(speech.isSilent(spoken)).toBe(false);
  }
  expect(english).not.toEqual(spanish);
}, 120_000);

it("distinguishes silence from speech", () => {
  const speech = createSpeech({ tonesOnly: true });
  // Every sample is 100, quiet enough to count as silence. The 350 samples added below are 512 and
  // count as sound.
  const hum = Buffer.alloc(64000, Buffer.from([100, 0]));
  const isSilent = (...sounds: Buffer[]) => speech.isSilent(Buffer.from(toWav(sounds)));
  expect(isSilent(hum)).toBe(true);
  expect(isSilent(hum, Buffer.alloc(700, Buffer.from([0, 2])))).toBe(false);
  const streamed = speech.tone("a", 100);
  // Clears the data length in the header, as in a WAV file whose length wasn't known when it was
  // begun.
  streamed.writeUInt32LE(0, 40);
  expect(speech.isSilent(streamed)).toBe(false);
  expect(speech.isSilent(Buffer.from("no sound"))).toBe(true);
});

it("drops the least recently used sound", () => {
  const store = new SoundStore(10);
  store.set("a", Buffer.alloc(4));
  store.set("b", Buffer.alloc(4));
  store.get("a");
  // The total would be 12 of 10 bytes. Since "a" was just read, "b" goes.
  store.set("c", Buffer.alloc(4));
  expect(["a", "b", "c"].map((key) => store.get(key)?.length)).toEqual([4, undefined, 4]);
});

it("refuses an invalid script", () => {
  const utterances = createUtterances();
  for (const wrong of [null, {}, { text: "A", translatedText: 1 }, { text: "A", playback: "no" }]) {
    expect(() => utterances.script([{ text: "A" }, wrong as never])).toThrow();
  }
  // The refused script changed nothing, so the usual texts still apply. recorded() then repeats
  // the text that next() gave.
  expect(utterances.next(["en-US"])?.text).toBe("Where does it hurt?");
  expect(utterances.recorded(["en-US"])?.text).toBe("Where does it hurt?");
});
