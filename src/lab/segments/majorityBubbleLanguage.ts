/*
 * Weighs the final spoken texts of a bubble by their characters without whitespace, adds them up
 * per language, and returns a language only if it outweighs all the rest together.
 */
import type { SideIndex } from "#/offline/contract/labSettings";
import type { ConversationSegment } from "./ConversationSegment";

interface MajorityLanguage {
  language: string;
  side: SideIndex;
  /** The length of its texts. */
  weight: number;
}

const weightOf = ({ sourceText }: ConversationSegment) =>
  [...sourceText.replace(/\s/gu, "")].length;

/** The language that certainly is that of more than half of the bubble's text. */
export function majorityBubbleLanguage(
  members: ConversationSegment[],
): MajorityLanguage | undefined {
  const heard = members.filter(({ input, sourceFinal }) => input === "spoken" && sourceFinal);
  const total = heard.reduce((sum, member) => sum + weightOf(member), 0);
  const languages = new Map<string, MajorityLanguage>();
  for (const member of heard) {
    const { status, language } = member.language;
    // Skipped only after the total was taken, so text in an uncertain language still counts
    // against a majority.
    if (status !== "confirmed" || !language) continue;
    const key = language.toLowerCase();
    const entry = languages.get(key) ?? { language, side: member.side, weight: 0 };
    entry.weight += weightOf(member);
    languages.set(key, entry);
  }
  // At most one language can exceed half. Without final spoken text there is none.
  return [...languages.values()].find(({ weight }) => weight > total / 2);
}
