/*
 * Checks the copied text as a whole, and the grouping that it rests on. Small factories build
 * phrases and replies, fixed labels replace the translated ones, and the expected strings and
 * reply counts then show the order, the indentation and the parent of each reply.
 */
import { expect, it } from "vitest";
import { formatSessionLogForClipboard } from "./sessionLogClipboard";
import type { SessionLogEntry } from "./sessionLogEntries";
import { groupSessionLogEntries } from "./sessionLogGroups";

/**
 * Gives each entry its own id across the tests of this module.
 */
let count = 0;
// Without a zone: local times, as an entry's day is the user's day.
const entry = (time: string, change: Partial<SessionLogEntry> = {}): SessionLogEntry => ({
  id: `${++count}`,
  sessionId: time.slice(0, 10),
  createdAt: new Date(time).toISOString(),
  direction: "hcpToPatient",
  origin: "phrase",
  translationMethod: "verified",
  speaker: "hcp",
  sourceText: "Are you in pain?",
  targetText: "¿Tiene dolor?",
  sourceLanguageName: "English",
  targetLanguageName: "Spanish",
  metadata: { labelId: 1 },
  ...change,
});
/**
 * Has no questionId, as older replies do, so its parent is looked up by labelId.
 */
const reply = (time: string, labelId?: number) =>
  entry(time, {
    direction: "patientToHcp",
    origin: "reply",
    sourceText: "Sí",
    targetText: "Yes",
    sourceLanguageName: "Spanish",
    targetLanguageName: "English",
    metadata: { labelId },
  });
/**
 * Fixed labels keep the expected text independent of the device's language; the month can be
 * constant because the fixtures are all in March.
 */
const labels = {
  headingForDate: (day: Date) => `${day.getDate()} March`,
  time: (time: Date) => time.toTimeString().slice(0, 5),
  translationMethod: { verified: "Verified", machine: "Machine" },
};
const write = (entries: SessionLogEntry[], mode: "bilingual" | "hcpOnly" | "patientOnly") =>
  formatSessionLogForClipboard({ entries, mode, labels });

/**
 * Lies on the day after the other entries of the first test, so that test gets two day blocks.
 */
const machine = entry("2026-03-10T09:05:00", {
  translationMethod: "machine",
  sourceText: "Sit down",
  targetText: "Siéntese",
});

it("writes the newest day first, and replies under their phrases", () => {
  // The input is deliberately out of order: the reply comes before its phrase. Sorting by time has
  // to put 23:59:00 before 23:59:30, or the reply would find no parent. The two blank lines
  // between days come from the empty line after an entry and the separator between days.
  const log = [reply("2026-03-09T23:59:30", 1), machine, entry("2026-03-09T23:59:00")];
  expect(write(log, "bilingual")).toBe(
    [
      "10 March",
      "English → Spanish",
      "09:05 • Machine",
      "English: Sit down",
      "Spanish: Siéntese",
      "",
      "",
      "9 March",
      "English → Spanish",
      "23:59 • Verified",
      "English: Are you in pain?",
      "Spanish: ¿Tiene dolor?",
      "",
      "  Reply · 23:59 • Verified",
      "  Spanish: Sí",
      "  English: Yes",
    ].join("\n"),
  );
  expect(write([], "bilingual")).toBe("");
});

it("copies only one side of a conversation, including its part of replies", () => {
  // The staff's side is the source of the phrase but the target of the reply, so "Are you in
  // pain?" and "Yes" belong together.
  const log = [entry("2026-03-09T10:00:00"), reply("2026-03-09T10:01:00", 1)];
  expect(write(log, "hcpOnly")).not.toMatch(/dolor|Sí/);
  expect(write(log, "hcpOnly")).toContain("  English: Yes");
  expect(write(log, "patientOnly")).not.toMatch(/pain|Yes/);
});

it("puts a reply under the phrase whose id it contains, or under none", () => {
  // The reply's own labelId is 50, and questionId takes precedence over it in the search for a
  // parent.
  const named = (time: string, questionId: number) => ({
    ...reply(time, 50),
    metadata: { labelId: 50, questionId },
  });
  const [day] = groupSessionLogEntries([
    entry("2026-03-09T10:00:00"),
    entry("2026-03-09T10:01:00", { metadata: { labelId: 2 } }),
    // A reply to the first phrase, although another phrase was played since.
    named("2026-03-09T10:02:00", 1),
    named("2026-03-09T10:03:00", 77),
  ]);
  // Question 1 matches the first phrase. Question 77 matches nothing, and because it was named,
  // the reply isn't given to the latest entry but becomes the third one at the top level.
  expect(day!.entries.map(({ replies = [] }) => replies.length)).toEqual([1, 0, 0]);
});

// The reply at 10:02 goes to the phrase with label 1, past the later phrase with label 2, so a
// matching label outranks being the latest.
it("finds the phrase that an older reply answers", () => {
  const [day] = groupSessionLogEntries([
    reply("2026-03-09T09:00:00", 1),
    entry("2026-03-09T10:00:00"),
    entry("2026-03-09T10:01:00", { metadata: { labelId: 2 } }),
    reply("2026-03-09T10:02:00", 1),
    reply("2026-03-09T10:03:00", 77),
  ]);
  // The first reply has no entry before it. The last one's phrase is missing, so it belongs to the latest entry.
  expect(day!.entries.map(({ replies = [] }) => replies.length)).toEqual([0, 1, 1]);
});
