/*
 * Checks the way from hub events to displayed bubbles: splitting into clauses, matching languages
 * to sides, the order of events, joining and correcting turns, speaker colours and verified
 * phrases. Most conversation tests build a `Talk` step by step with `tell` or `hearSpeech`, each
 * call taking the result of the one before, and compare what `shown` makes of it. The default
 * event is Finnish from speaker "A" in session "s", so a test names only what differs.
 */
import { expect, it } from "vitest";
import { language } from "#/testing/language";
import {
  evaluatePlaybackRequestCursor,
  evaluateRecognitionEventCursor,
  type RecognitionEventCursor,
} from "../hub/eventOrder";
import { hearSpeech, hearTurn } from "./heardTurns";
import { describeSide, resolveHandsFreeRoleFromLanguageCode } from "./languageSides";
import type { EventPosition, HandsFreeTurnFinalizedPayload } from "../hub/protocol";
import { createTurnsView } from "./shownTurns";
import { splitHandsFreeTextByPunctuation } from "./textPieces";
import { markTurnPlaybackStarted, silentTalk, type Talk, type TalkSetting } from "./turns";
import { resolveTurnClauses } from "./verifiedClauses";

/**
 * The driver has Finnish and the responder American English, so "fi" is translated into "en-US"
 * and the other way round.
 */
const sides = { driver: describeSide(language("fi")), responder: describeSide(language("en-US")) };
/**
 * Turns can only be joined in the transcriber mode with automatic playback expected, so both
 * settings matter to the tests below.
 */
const setting: TalkSetting = {
  sides,
  recognizerMode: "conversation_transcriber",
  autoplayExpected: true,
  clientSessionId: "hf-1",
  checksPhrases: true,
  now: 0,
};

// A mark between two digits doesn't split, as in "2.5" or "10:30". In "10. 5" a space follows the
// dot, so it does. A closing quote stays with the clause that it ends.
it.each([
  ["It costs 3.5 dollars. Thank you", ["It costs 3.5 dollars.", "Thank you"]],
  ["Take 2.5 mg at 10:30, please", ["Take 2.5 mg at 10:30,", "please"]],
  ['He said "stop!" Then 10. 5 more', ['He said "stop!"', "Then 10.", "5 more"]],
  ["one\n\ntwo", ["one", "two"]],
  ["…", ["…"]],
  ["  ", []],
])("splits %j into clauses", (text, pieces) => {
  expect(splitHandsFreeTextByPunctuation(text)).toEqual(pieces);
});

// Case is ignored, and a shorter code must end where the other has its hyphen: "en" fits "en-US",
// but "fil" doesn't begin with "fi-".
it.each([
  ["FI-fi", "driver"],
  ["fil", "unknown"],
  ["en", "responder"],
  [" ", "unknown"],
])("assigns the language %j to: %s", (code, role) => {
  expect(resolveHandsFreeRoleFromLanguageCode(code, sides)).toBe(role);
});

it("accepts each event once, in order, and none of a finished turn", () => {
  let cursor: RecognitionEventCursor = {};
  const hear = (event: EventPosition, kind: "recognizing" | "recognized" = "recognizing") => {
    const { nextCursor, reason = "accepted" } = evaluateRecognitionEventCursor(
      cursor,
      { sessionId: "s", streamId: 1, ...event },
      kind,
    );
    // The cursor moves on after refused events too, so the order of the calls below is part of the
    // test.
    cursor = nextCursor;
    return reason;
  };
  // Asking for playback leaves the cursor as it is, which is why sequence 4 can be tried three
  // times below.
  const askToPlay = (event: EventPosition, isLatest = true) =>
    evaluatePlaybackRequestCursor(cursor, { sessionId: "s", streamId: 1, ...event }, isLatest);

  expect(askToPlay({ sequence: 1 }).reason).toBe("missing_finalized_turn_cursor");
  expect(hear({ sequence: 1, recognitionGeneration: 5 })).toBe("backend_cursor_changed");
  expect(hear({ sequence: 1, recognitionGeneration: 5 })).toBe("out_of_order_sequence");
  expect(hear({ sequence: null })).toBe("incomplete_backend_cursor");
  // This turn covers the ticks from 10 to 15 (10 + 5). A partial that starts at exactly 15 is
  // still refused below.
  const turn = { sequence: 2, recognitionGeneration: 5, offsetInTicks: 10, durationInTicks: 5 };
  expect(hear(turn, "recognized")).toBe("accepted");
  expect(hear({ sequence: 3, recognitionGeneration: 5 })).toBe(
    "recognition_generation_already_finalized",
  );
  expect(hear({ sequence: 3, recognitionGeneration: 4 })).toBe("stale_recognition_generation");
  // Refused, but its place in the order is taken.
  expect(hear({ sequence: 3, offsetInTicks: 15 })).toBe("partial_before_latest_final_offset");
  expect(hear({ sequence: 3, offsetInTicks: 20 })).toBe("out_of_order_sequence");

  expect(askToPlay({ sequence: 3 }).reason).toBe("out_of_order_sequence");
  expect(askToPlay({ sequence: 4 }, false).reason).toBe("turn_mismatch");
  expect(askToPlay({ sequence: 4, recognitionGeneration: 6 }).reason).toBe(
    "stale_recognition_generation",
  );
  // Accepted because the sequence is new, the generation is that of the finished turn and the turn
  // is the latest. Each refusal above breaks one of these conditions.
  expect(askToPlay({ sequence: 4, recognitionGeneration: 5 }).accepted).toBe(true);
});

function tell(talk: Talk, turnId: string, details: HandsFreeTurnFinalizedPayload = {}): Talk {
  // The turn id doubles as the text, so "t1" is translated as "<t1>". `details` is spread last and
  // can replace each of these values.
  const said = { sourceText: turnId, translatedText: `<${turnId}>`, languageCode: "fi" };
  return hearTurn(talk, { turnId, sessionId: "s", speakerId: "A", ...said, ...details }, setting)
    .talk;
}
/**
 * A new view for each call, so nothing cached from an earlier talk can influence the result.
 */
const shown = (talk: Talk) => createTurnsView()(talk, true);

it("joins one speaker's turns until they are spoken, and corrects a single part", () => {
  const joined = tell(tell(silentTalk, "t1"), "t2");
  expect(shown(joined)).toMatchObject([{ sourceText: "t1 t2", translatedText: "<t1> <t2>" }]);
  const corrected = tell(joined, "t1", { sourceText: "T1", translatedText: "<T1>" });
  expect(shown(corrected)).toMatchObject([{ sourceText: "T1 t2", translatedText: "<T1> <t2>" }]);
  const draft = hearSpeech(
    corrected,
    { text: "and", sessionId: "s", speakerId: "A", languageCode: "fi" },
    setting,
  );
  expect(shown(draft)).toMatchObject([{ sourceText: "T1 t2 and", bubbleState: "preview" }]);

  // Once playback has begun the bubble is closed, so "t3" gets its own.
  const spoken = markTurnPlaybackStarted(corrected, corrected.turns[0]?.id ?? "");
  expect(shown(tell(spoken, "t3"))).toHaveLength(2);
  // "B" speaks Finnish as well and lands on the same side, so only the speaker id keeps the two
  // turns apart.
  expect(shown(tell(corrected, "t3", { speakerId: "B" }))).toHaveLength(2);
});

it("changes the voice's language when the hub corrects the language of a turn", () => {
  const first = tell(silentTalk, "t1", { speakerId: "A" });
  expect(shown(first)).toMatchObject([{ translatedSpeechCultureCode: "en-US" }]);
  // Another person speaks meanwhile, and the correction has no speaker id.
  const meanwhile = hearSpeech(
    first,
    { text: "and", sessionId: "s", speakerId: "B", languageCode: "fi" },
    setting,
  );
  // The missing id has to come from the corrected turn, "A", and not from the draft of "B". "A" is
  // settled as driver and stays so, while the new language turns the direction round to Finnish.
  const corrected = tell(meanwhile, "t1", { languageCode: "en-US", speakerId: null });
  expect(shown(corrected)).toMatchObject([
    { speaker: "driver", languageCode: "en-US", translatedSpeechCultureCode: "fi" },
  ]);
  expect(corrected.turns[0]?.speakerId).toBe("A");
});

it("distinguishes up to four speakers by side and colour, whatever language they use later", () => {
  const voices = [
    ["A", "fi"],
    ["B", "en-US"],
    ["C", "fi"],
    ["D", "en-US"],
    ["E", "fi"],
    ["A", "en-US"],
    ["Unknown", "fi"],
  ];
  // With `speaker` null the language alone decides the side of a new speaker.
  const talk = voices.reduce(
    (before, [speakerId, languageCode], at) =>
      tell(before, `t${at}`, { speakerId, languageCode, speaker: null }),
    silentTalk,
  );
  // "C" is the first further speaker and gets yellow, "D" the second and gets red. "E" would be
  // the fifth and finds no place. "A" stays driver in English, and the id "Unknown" counts as no
  // id.
  expect(shown(talk).map((turn) => `${turn.speaker} ${turn.speakerColorVariant}`)).toEqual([
    "driver green",
    "responder blue",
    "driver yellow",
    "responder red",
    "unknown neutral",
    "driver green",
    "unknown neutral",
  ]);
  // The staff spoke the patient's language, so it is for the staff's own.
  expect(shown(talk)[5]?.translatedSpeechCultureCode).toBe("fi");
  // Assignments belong to a session: "B" was a responder in "s", but is the first to speak in
  // "s2", and in Finnish.
  expect(shown(tell(talk, "t9", { sessionId: "s2", speakerId: "B" })).at(-1)).toMatchObject({
    speaker: "driver",
    speakerColorVariant: "green",
  });
});

it("assigns a speaker to the side of the first finished sentence, not of the first word", () => {
  const voice = { sessionId: "s", speakerId: "A" };
  // A partial assigns the side only provisionally, so the finished English sentence can still move
  // "A" to the responder. After that the Finnish "t2" no longer changes it, but gets its own
  // bubble because the language differs.
  const first = hearSpeech(silentTalk, { ...voice, text: "No", languageCode: "fi" }, setting);
  expect(shown(first)).toMatchObject([{ speaker: "driver" }]);
  const whole = tell(first, "t1", { sourceText: "No pain.", languageCode: "en-US" });
  expect(shown(tell(whole, "t2"))).toMatchObject([
    { speaker: "responder", speakerColorVariant: "blue", translatedSpeechCultureCode: "fi" },
    { speaker: "responder", speakerColorVariant: "blue" },
  ]);
});

// In the first case source and translation both have three clauses, so only the second is
// replaced, and "B!" keeps its own mark. In the second case one clause faces three, so "a," and
// "c" are translated singly, and "B" takes the comma from its source clause.
it.each([
  ["in place of its clause alone", "<a>, <b>, <c>", { b: "B!" }, "<a>, B! <c>"],
  ["and translates the others where the hub's clauses differ", "<abc>", { b: "B" }, "(a,) B, (c)"],
  ["but leaves the hub's translation where nothing is verified", "<abc>", {}, "<abc>"],
])("puts a verified phrase %s", async (_case, translatedText, verified, expected) => {
  const { part } = hearTurn(
    silentTalk,
    { turnId: "t", sourceText: "a, b, c", translatedText, languageCode: "fi" },
    setting,
  );
  const { driver: from, responder: into } = sides;
  const resolved = await resolveTurnClauses(
    part!,
    { from, into, cultures: { from: "fi", into: "en-US" } },
    {
      // Found under "b" although the clause is "b,", so the lookup goes without the final comma,
      // whereas `translate` gets "a," with it.
      findVerified: async (text) => (verified as Record<string, string>)[text],
      translate: async (text) => `(${text})`,
    },
  );
  expect(resolved.translatedText).toBe(expected);
});
