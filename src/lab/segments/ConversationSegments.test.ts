/*
 * Checks how recognised texts become segments, and segments become bubbles. Each test plays a
 * recogniser by calling hear with results one after another. It feeds them to a fresh reconciler
 * and keeps the resulting list in a shared variable, as the owner of the segments would. The audio
 * ranges matter as much as the texts, because overlap decides what belongs together.
 */
import { beforeEach, expect, it } from "vitest";
import type { TranscriptionResult } from "#/offline/contract/pipelineExecutor";
import { ConversationBubbles } from "./ConversationBubbles";
import type { ConversationSegment } from "./ConversationSegment";
import { ConversationSegments } from "./ConversationSegments";
import { groupConversationSegments } from "./groupConversationSegments";
import { majorityBubbleLanguage } from "./majorityBubbleLanguage";

const english = { name: "English", cultureCode: "en-US", translationCode: "en" };
const chinese = { name: "Chinese", cultureCode: "zh-CN", translationCode: "zh-Hans" };

let reconciler: ConversationSegments;
let segments: ConversationSegment[];
beforeEach(() => {
  reconciler = new ConversationSegments();
  segments = [];
});

/** From, to and text; by default a draft of revision 1 in English. */
function hear(
  resultId: string,
  [offsetMs, endMs]: [number, number],
  text: string,
  more: Partial<TranscriptionResult> = {},
) {
  // The extra fields come last so that a test can override each default, such as the revision or
  // the language.
  const result = { resultId, revision: 1, text, language: "en", final: false, offsetMs, ...more };
  const news = reconciler.reconcile({
    result: { ...result, durationMs: endMs - offsetMs },
    segments,
    languagePair: [english, chinese],
    turnId: "1:turn:1",
    speakerDiarization: true,
  });
  // News about the speaker alone isn't written back, so later calls still see the old segment.
  if (news?.type === "source") segments = news.segments;
  return news;
}
const texts = () => segments.map(({ sourceText }) => sourceText);

it("merges what turns out to be one sentence, and keeps its place", () => {
  hear("a", [0, 500], "I have");
  hear("b", [500, 1000], "a headache");
  hear("x", [2000, 2500], "Since when?", { speakerId: "Guest-2" });
  // The range covers both drafts, so the first keeps its id and takes the text, and the second is
  // removed. The segment at 2000 ms doesn't overlap and stays.
  const news = hear("c", [0, 1000], "I have a headache.", { final: true });
  expect([texts(), news]).toEqual([
    ["I have a headache.", "Since when?"],
    expect.objectContaining({ removedIds: ["segment:2"] }),
  ]);
  // A late word on a part of it is none of its own.
  expect(hear("b", [500, 1000], "an ache", { revision: 2 })).toBeUndefined();
  expect(texts()).toHaveLength(2);
});

it("keeps a sentence whose first sound was taken for the end of the one before", () => {
  hear("a", [0, 2000], "Are you allergic?", { final: true });
  // 100 of its 180 ms lie within the finished sentence. That is more than half, so it is taken for
  // a part of it and ignored.
  hear("b", [1900, 2080], "To");
  expect(texts()).toHaveLength(1);
  // Now 100 of 1300 ms are shared, too little for a part, so the result gets a segment of its own.
  hear("b", [1900, 3200], "To penicillin.", { revision: 2, final: true });
  expect(texts()).toEqual(["Are you allergic?", "To penicillin."]);
});

it("keeps speakers and languages apart that speak at the same time", () => {
  hear("a", [0, 1000], "Hello", { speakerId: "Guest-1" });
  hear("b", [100, 1000], "Hey", { speakerId: "Guest-2" });
  // The code matches in spite of its case. The overlap of 900 ms doesn't merge it, as it belongs
  // to the other side.
  hear("c", [100, 1000], "你好", { language: "ZH-hans", speakerId: "UNKNOWN" });
  expect(
    segments.map(({ side, language, speakerIndex }) => [side, language.language, speakerIndex]),
  ).toEqual([
    [0, "en-US", 0],
    [0, "en-US", 1],
    [1, "zh-CN", undefined],
  ]);
});

it("changes nothing of a finished sentence but who said it", () => {
  hear("a", [0, 500], "Yes", { final: true });
  segments = segments.map((segment) => ({ ...segment, committed: true }));
  // The segment is committed, so the new wording is dropped and only the speaker is reported.
  const news = hear("a", [0, 500], "Yeah", { revision: 2, final: true, speakerId: "Guest-1" });
  expect(news).toMatchObject({ type: "metadata", segment: { sourceText: "Yes", speakerIndex: 0 } });
  // Revision 2 of this result has been handled already.
  expect(hear("a", [0, 500], "Yes", { revision: 2, final: true })).toBeUndefined();
});

it("drops a translation once the sentence is in another language", () => {
  hear("a", [0, 500], "Si");
  segments = segments.map((segment) => ({
    ...segment,
    translation: { text: "是", language: "zh-CN" },
  }));
  hear("a", [0, 600], "See", { revision: 2 });
  expect(segments[0]?.translation?.text).toBe("是");
  // Spanish is not in the pair, so the language changes from en-US to es and the translation goes.
  hear("a", [0, 700], "Sí", { revision: 3, language: "es-ES", detectedLanguage: "es" });
  expect(segments[0]?.translation).toBeUndefined();
});

it("shows what one speaker says in one go in one bubble, until it is closed", () => {
  const bubbles = new ConversationBubbles();
  const show = () => {
    segments = bubbles.update(segments);
    return groupConversationSegments(segments).map((members) => members.length);
  };
  hear("a", [0, 500], "One.", { speakerId: "Guest-1" });
  // Without a speaker it contradicts nobody, so it joins the bubble of Guest-1.
  hear("b", [500, 1000], "Two.");
  hear("c", [1000, 1500], "三", { language: "zh-Hans" });
  expect(show()).toEqual([2, 1]);
  hear("d", [1500, 2000], "四", { language: "zh-Hans" });
  expect(show()).toEqual([2, 2]);
  // Segments that already share a bubble stay together; only the fifth has to start a new one.
  bubbles.close();
  hear("e", [2000, 2500], "五", { language: "zh-Hans" });
  expect(show()).toEqual([2, 2, 1]);
});

it.each([
  ["more than half of what was said", 11, "en-US"],
  ["less than that", 9, undefined],
])("knows a bubble's language by %s", (_case, length, language) => {
  // Spaces don't count: 11 of 21 characters are more than half, 9 of 19 are not.
  hear("a", [0, 500], "x ".repeat(length), { final: true });
  hear("b", [500, 1000], "y".repeat(10), { final: true, language: "" });
  expect(majorityBubbleLanguage(segments)?.language).toBe(language);
});
