/*
 * Turns log entries into plain text, with a block for each day and replies indented below their
 * phrases. Grouping settles the order and the nesting; each entry is then split into a staff line
 * and a patient line, which the copy mode filters.
 */
import type { SessionLogEntry } from "./sessionLogEntries";
import { groupSessionLogEntries } from "./sessionLogGroups";
import type { SessionLogCopyMode } from "./sessionLoggingState";

interface SessionLogClipboardLabels {
  headingForDate: (day: Date) => string;
  time: (time: Date) => string;
  translationMethod: { verified: string; machine: string };
}

interface Line {
  /**
   * Uses the names of the one-sided copy modes, so a line's speaker can be compared with the mode
   * directly.
   */
  speaker: "hcpOnly" | "patientOnly";
  languageName?: string;
  text: string;
}

/** The original and its translation, in the order in which they were heard. */
function getLines(entry: SessionLogEntry): Line[] {
  const isFromStaff = entry.direction === "hcpToPatient";
  return [
    {
      speaker: isFromStaff ? "hcpOnly" : "patientOnly",
      languageName: entry.sourceLanguageName,
      text: entry.sourceText,
    },
    {
      speaker: isFromStaff ? "patientOnly" : "hcpOnly",
      languageName: entry.targetLanguageName,
      text: entry.targetText,
    },
  ];
}

/** The entries as plain text, ready to be pasted into a record. */
export function formatSessionLogForClipboard({
  entries,
  mode,
  labels,
}: {
  entries: readonly SessionLogEntry[];
  mode: SessionLogCopyMode;
  labels: SessionLogClipboardLabels;
}): string {
  // The indent goes before every line, the prefix only before the time. Lines without text are
  // dropped, but the time and badge are still written.
  const writeEntry = (entry: SessionLogEntry, indent = "", prefix = ""): string[] => {
    const badge =
      labels.translationMethod[entry.translationMethod === "machine" ? "machine" : "verified"];
    // The empty string at the end becomes the blank line between entries.
    return [
      `${indent}${prefix}${labels.time(new Date(entry.createdAt))} • ${badge}`,
      ...getLines(entry)
        .filter(({ speaker, text }) => text && (mode === "bilingual" || mode === speaker))
        .map(
          ({ languageName, text }) => `${indent}${languageName ? `${languageName}: ` : ""}${text}`,
        ),
      "",
    ];
  };

  const days = groupSessionLogEntries(entries).map(({ day, entries: ofDay }) => {
    // The languages in the heading are those of the day's first entry; later entries may differ,
    // so each line names its own.
    const { sourceLanguageName = "", targetLanguageName = "" } = ofDay[0] ?? {};
    return [
      labels.headingForDate(day),
      `${sourceLanguageName} → ${targetLanguageName}`.trim(),
      ...ofDay.flatMap((entry) => [
        ...writeEntry(entry),
        ...(entry.replies ?? []).flatMap((reply) => writeEntry(reply, "  ", "Reply · ")),
      ]),
    ].join("\n");
  });
  // Removes the blank line that the last entry leaves.
  return days.join("\n\n").trim();
}
