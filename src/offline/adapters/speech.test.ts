/*
 * Checks the text and audio steps around the speech model without running it. The planning tests
 * cover where sentences end, where long ones are cut and how numbers are rewritten. The trimming
 * tests build samples with known silences and count what is left.
 */
import { expect, it } from "vitest";
import { base64ToUint8Array, uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes } from "#/platform/pcm/frames";
import { planSupertonicSpeech, splitSupertonicOverflow } from "./planSupertonicSpeech";
import { trimSupertonicAudio } from "./trimSupertonicAudio";

/**
 * Gives 5 × count − 1 characters, with a blank at every fifth place, so the expected lengths can
 * be worked out.
 */
const words = (count: number) => Array(count).fill("abcd").join(" ");

it.each([
  [
    "titles, numbers and initials",
    "Dr. Ek gives 3.5 ml at 8 p.m. today. Good!",
    ["Dr. Ek gives 3.5 ml at 8 p.m. today.", "Good!"],
  ],
  ["initials with accents", "Ask \u00C5. Ek. Now.", ["Ask A\u030A. Ek.", "Now."]],
  [
    "short words with accents",
    "V\u00E2ng \u1EA1. Kh\u00F4ng.",
    ["Va\u0302ng a\u0323.", "Kho\u0302ng."],
  ],
  [
    "closing marks",
    'He said "stop." Then (why?) "Go!!" he said',
    ['He said "stop."', "Then (why?)", '"Go!!"', "he said"],
  ],
  [
    "no blanks between sentences",
    "\u75DB\u3044\u3002\u306F\u3044\u3002",
    ["\u75DB\u3044\u3002", "\u306F\u3044\u3002"],
  ],
  ["addresses", "See lumaro.example/help now", ["See lumaro.example help now"]],
  ["ordinals", "Kom den 3. dag. Tag 5. Then go.", ["Kom den 3. dag.", "Tag 5.", "Then go."]],
  ["nothing to say", " \n ", []],
])("speaks sentence by sentence: %s", (_, text, sentences) => {
  // "en" is used even for texts in other languages, as the rules for ordinals depend on it.
  const plan = planSupertonicSpeech(text, "en");
  expect(plan).toEqual(sentences.map((sentence) => ({ text: sentence, continues: false })));
});

// A limit of 128 becomes 119 once the tags are taken off. 60 words have 299 characters, so three
// pieces of about 99.7 are wanted, and the nearest blank ends each at 99. In the second case a
// blank lies exactly at the wanted 65, yet the comma at 80 wins. In "10 000" the inner blank is at
// the wanted 53, but the ordinary one at 50 is preferred.
it.each([
  ["between words, in equal parts", words(60), 128, [99, 99, 99]],
  ["after a clause rather than a word", `${words(16)}, ${words(10)}`, 128, [80, 49]],
  ["never inside a number", `${words(10)} 1,5 ${words(10)}`, 60, [49, 53]],
  ["never inside a number in groups", `${words(10)} 10 000 ${words(10)}`, 60, [49, 56]],
  ["between numbers where there is nothing else", Array(50).fill("12").join(" "), 128, [74, 74]],
  ["anywhere where there is no blank", "a".repeat(150), 128, [75, 75]],
])("cuts a long sentence %s", (_, text, limit, lengths) => {
  const plan = planSupertonicSpeech(text, "en", limit);
  expect(plan.map((chunk) => chunk.text.length)).toEqual(lengths);
  // Only the last piece ends the sentence, so all others must say that they continue.
  expect(plan.map(({ continues }) => continues)).toEqual(
    lengths.map((__, at) => at < lengths.length - 1),
  );
});

it("keeps a German date together", () => {
  // In English the capital of "Mai" would end the sentence after "5.".
  const plan = planSupertonicSpeech("Kommen Sie am 5. Mai. Danke.", "de");
  expect(plan.map(({ text }) => text)).toEqual(["Kommen Sie am 5. Mai.", "Danke."]);
});

it("halves chunks that are too long, down to one letter", () => {
  // 10 characters give a limit of 5. The last part takes over `continues` from the chunk that was
  // split, here true.
  expect(splitSupertonicOverflow({ text: "one or two", continues: true }, "en")).toEqual([
    { text: "one", continues: true },
    { text: "or", continues: true },
    { text: "two", continues: true },
  ]);
  expect(() => splitSupertonicOverflow({ text: "a", continues: false }, "en")).toThrow(
    "offline_outputTooLarge",
  );
  // The language must be two or three small letters, since it becomes part of the tags.
  expect(() => planSupertonicSpeech("a", "e1")).toThrow("offline_invalidInput");
});

it.each([
  ["en", "Take 1½ tablets", "Take 1.5 tablets"],
  ["en", "1/2 tablet, then 2 1/2 or 1-1/2", "0.5 tablet, then 2.5 or 1.5"],
  ["de", "½–1 Tablette, 1-0-1/2, 1 000 ¼ ml", "0,5-1 Tablette, 1-0-0,5, 1 000,25 ml"],
  ["sv", "2 ½ eller 0,5 eller 1⅔", "2,5 eller 0,5 eller 1,667"],
  ["ja", "１／２錠", "0.5錠"],
  ["ar", "١½ ثم ١/٢ ثم ٠٫٥", "1.5 ثم 0.5 ثم 0.5"],
  ["hi", "१२ ¾", "12.75"],
  ["en", "10⁹, 10⁻⁹, 1.8 m² and −5 °C", "10 9, 10 -9, 1.8 m2 and -5 °C"],
  [
    "en",
    "120/80 on 12/5, 1/2/2026, 3/4 2026 and 2026-01-02",
    "120 80 on 12 5, 1 2 2026, 3 4 2026 and 2026-01-02",
  ],
  ["en", "L3/4, 24/7, 11/2 and 1/20", "L3 4, 24 7, 11 2 and 1 20"],
])("speaks the numbers that are written (%s): %s", (language, text, spoken) => {
  const plan = planSupertonicSpeech(text, language);
  // The planner returns decomposed text, so the expectation is decomposed in the same way.
  expect(plan.map((chunk) => chunk.text).join(" ")).toBe(spoken.normalize("NFKD"));
});

/** Speech between two silences, whose lengths are given in samples. */
function speech(before: number, after: number): string[] {
  // 5000 is far above the quiet peak of about 184, so the silence ends exactly where the speech
  // begins.
  const samples = new Int16Array(before + 5000 + after).fill(5000, before, before + 5000);
  return [uint8ArrayToBase64(new Uint8Array(samples.buffer))];
}

// Silence is measured in windows of 240 samples, and 1800 samples of it are kept. 3840 is 16
// windows, so 2040 are cut. With 3500, sound is first found in the window that starts at 3360,
// which is below the 3600 needed for trimming.
it.each([
  ["long", 3840, 2040],
  ["just long enough", 3600, 1800],
  ["short", 3500, 0],
])("shortens a %s silence where a sentence was cut", (_, silence, cut) => {
  // Trimmed audio comes back in pieces of 4800 bytes, so they are joined before counting.
  const samplesOf = (chunks: string[]) =>
    new Int16Array(joinBytes(chunks.map(base64ToUint8Array)).buffer);
  // The silence of 5000 on the other side would be long enough to trim, too. It has to stay,
  // because the sentence isn't cut there.
  const begin = speech(silence, 5000);
  expect(samplesOf(trimSupertonicAudio(begin, true, false))).toHaveLength(silence + 10_000 - cut);
  const end = speech(5000, silence);
  expect(samplesOf(trimSupertonicAudio(end, false, true))).toHaveLength(silence + 10_000 - cut);
  // `toBe` asks for the very same array: without a cut sentence nothing is decoded or encoded
  // again.
  expect(trimSupertonicAudio(begin, false, false)).toBe(begin);
});
