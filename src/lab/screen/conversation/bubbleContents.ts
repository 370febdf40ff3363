import type { SideIndex } from "#/offline/contract/labSettings";
import type { SpeakerColorVariant } from "#/live_translate/look/bubblePalettes";
import {
  type ConversationSegment,
  resolvedSegmentLanguage,
} from "../../segments/ConversationSegment";

export interface BubbleContents {
  sourceText: string;
  sourceLanguage?: string;
  translation: string;
  translationLanguage?: string;
  isPlaying: boolean;
  hasFailedAudio: boolean;
  /** Where playing begins. None when nothing in it can be played. */
  playTarget?: ConversationSegment;
  place: "start" | "end" | "middle";
  color: SpeakerColorVariant;
  isTyped: boolean;
  speakerIndex?: number;
  /** Why something in it has no translation: its language is none of the two or not known, or it never came. */
  untranslated?: { language?: string; lacks?: ConversationSegment["lacks"] };
}

const speakerColors = ["green", "blue", "red", "yellow"] as const;

const joined = (texts: (string | undefined)[]) =>
  texts
    .map((text) => text?.trim())
    .filter(Boolean)
    .join(" ");

const isResolved = ({ language }: ConversationSegment) => resolvedSegmentLanguage(language) !== "";

/** What one bubble shows of its segments. */
export function bubbleContents(members: readonly ConversationSegment[]): BubbleContents {
  const first = members[0]!;
  const speaker = members.find(({ speakerIndex }) => speakerIndex !== undefined);
  const speakerIndex = speaker?.speakerIndex;
  const resolved = members.find(isResolved);
  const playable = members.filter((member) => member.committed && isResolved(member));
  const side: SideIndex = (resolved ?? first).side;
  const isTyped = first.input === "typed";
  const isUnattributed =
    !isTyped && !speaker && members.some(({ speakerDiarization }) => speakerDiarization);
  const translation = joined(members.map((member) => member.translation?.text));
  const unresolved = members.filter((member) => member.sourceFinal && !isResolved(member));
  const foreign = unresolved.find(({ language }) => language.status === "outsideSelection");
  return {
    sourceText: joined(members.map(({ sourceText }) => sourceText)),
    sourceLanguage: resolved?.language.language,
    translation,
    translationLanguage: members.find((member) => member.translation?.text)?.translation?.language,
    isPlaying: members.some(({ playback }) => playback === "playing"),
    hasFailedAudio: members.some(({ playback }) => playback === "failed"),
    playTarget: playable.find(({ playback }) => playback !== "played") ?? playable[0],
    place: isUnattributed ? "middle" : side === 1 ? "end" : "start",
    color: isTyped || isUnattributed ? "neutral" : speakerColors[(speakerIndex ?? side) % 4]!,
    isTyped,
    speakerIndex,
    untranslated:
      first.lacks || unresolved.length > 0
        ? { lacks: first.lacks, language: foreign?.language.language }
        : undefined,
  };
}
