import { expect, it } from "vitest";
import { fillPlaceholders } from "#/texts/appText";
import { offlineEnglish, type OfflineTextKey } from "#/offline/texts/offlineEnglish";
import type { ConversationSegment } from "../../segments/ConversationSegment";
import { bubbleContents } from "./bubbleContents";
import { tellLatencies } from "./bubbleLatencies";
import { settledLength } from "./settledLength";

const said = (change: Partial<ConversationSegment> = {}): ConversationSegment => ({
  segmentId: "segment:1",
  revision: 1,
  turnId: "turn:1",
  side: 0,
  language: { status: "confirmed", language: "en-US" },
  sourceText: "Hello",
  input: "spoken",
  sourceFinal: true,
  committed: true,
  playback: "played",
  ...change,
});
const unknown = { status: "unknown" } as const;
const foreign = { status: "outsideSelection", language: "fr" } as const;

it.each<[string, Partial<ConversationSegment>[], Partial<ReturnType<typeof bubbleContents>>]>([
  [
    "parts of one voice",
    [{ sourceText: " One " }, { sourceText: "two", playback: "idle", segmentId: "next" }],
    { sourceText: "One two", place: "start", color: "green" },
  ],
  ["the patient", [{ side: 1 }], { place: "end", color: "blue" }],
  ["typed by the patient", [{ side: 1, input: "typed" }], { place: "end", color: "neutral" }],
  ["a fifth voice", [{ speakerIndex: 4, side: 1 }], { place: "end", color: "green" }],
  ["a voice nobody knows", [{ speakerDiarization: true }], { place: "middle", color: "neutral" }],
  ["no language", [{ language: unknown }], { untranslated: {}, playTarget: undefined }],
  ["one of two without a language", [{}, { language: unknown }], { untranslated: {} }],
  ["half a sentence", [{ lacks: "end" }], { untranslated: { lacks: "end" } }],
  ["another language", [{ language: foreign }], { untranslated: { language: "fr" } }],
  ["still growing", [{ language: unknown, sourceFinal: false }], { untranslated: undefined }],
])("shows %s", (_, members, expected) => {
  expect(bubbleContents(members.map(said))).toMatchObject(expected);
});

it("plays on from the first part that wasn't heard, and all again after the last", () => {
  const parts = [said(), said({ segmentId: "2", playback: "interrupted" })];
  expect(bubbleContents(parts).playTarget?.segmentId).toBe("2");
  expect(bubbleContents([said(), said({ segmentId: "2" })]).playTarget?.segmentId).toBe(
    "segment:1",
  );
});

it.each([
  ["I need a", "I need an apple", "I need "],
  ["I need", "I need water", "I need"],
  ["Hello", "Goodbye", ""],
  ["Where does it", "Where", ""],
])("after %j leaves of %j as it is: %j", (before, now, settled) => {
  expect(now.slice(0, settledLength(before, now))).toBe(settled);
});

const text = (key: OfflineTextKey, values = {}) => fillPlaceholders(offlineEnglish[key], values);

it("tells the longest work of a bubble's parts, and waits only where there were some", () => {
  const first = { runtime: "litert" as const, transcriptionMs: 20.4, translationLoadMs: 0.4 };
  expect(tellLatencies([first, { transcriptionMs: 30, translationMs: NaN }], text)).toBe(
    "ASR work 30 ms · Translation — · TTS — · litert",
  );
  expect(
    tellLatencies([{ ...first, transcriptionFirstUse: true, synthesisLoadMs: 12 }], text),
  ).toBe(
    "ASR work 20 ms (first use) · Translation — · TTS — · litert\nPreparation wait: ASR 0 ms · Translation 0 ms · TTS 12 ms",
  );
});
