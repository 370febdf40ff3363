import type { BubbleColor } from "#/live_translate/look/bubblePalettes";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";

export type Speaker = LiveTranslateRole | "unknown";

/** Which of the hub's voices sit on which side, in the order in which they were first heard. */
export type ConversationTranscriberSpeakerAssignments = readonly {
  speakerId: string;
  side: LiveTranslateRole;
}[];

/** The hub counts its voices anew in every session, so each has its own. */
export type SpeakerAssignmentsByScope = Readonly<
  Record<string, ConversationTranscriberSpeakerAssignments>
>;

const MOST_PER_SIDE = 3;
const MOST_IN_ALL = 4;

export function normalizeHandsFreeSpeakerId(id: string | null | undefined): string | undefined {
  const trimmed = id?.trim();
  return trimmed && trimmed.toLowerCase() !== "unknown" ? trimmed : undefined;
}

/**
 * Takes down a voice that is heard for the first time. It keeps its side from then on, also when it speaks the
 * other language.
 */
export function assignConversationTranscriberSpeakerForScope(
  byScope: SpeakerAssignmentsByScope,
  scope: string,
  speakerId: string | undefined,
  side: Speaker,
): SpeakerAssignmentsByScope {
  const known = byScope[scope] ?? [];
  const isFull =
    known.length >= MOST_IN_ALL ||
    known.filter((voice) => voice.side === side).length >= MOST_PER_SIDE;
  if (!speakerId || side === "unknown" || isFull) return byScope;
  if (known.some((voice) => voice.speakerId === speakerId)) return byScope;
  return { ...byScope, [scope]: [...known, { speakerId, side }] };
}

export interface ConversationTranscriberSpeakerDisplay {
  speaker: Speaker;
  colorVariant: BubbleColor;
}

const sideColors: Record<Speaker, BubbleColor> = {
  driver: "green",
  responder: "blue",
  unknown: "neutral",
};

/** Where voices aren't told apart, the side says it all. */
export const displayOfSide = (speaker: Speaker): ConversationTranscriberSpeakerDisplay => ({
  speaker,
  colorVariant: sideColors[speaker],
});

/** The first voice of each side has the side's colour, the next one of either side is yellow, the last one red. */
export function resolveConversationTranscriberDisplay(
  assignments: ConversationTranscriberSpeakerAssignments = [],
  speakerId: string | undefined,
): ConversationTranscriberSpeakerDisplay {
  const voice = assignments.find((known) => known.speakerId === speakerId);
  if (!voice) return displayOfSide("unknown");
  const further = assignments.filter(
    ({ side }, at) => assignments.findIndex((known) => known.side === side) !== at,
  );
  const place = further.indexOf(voice);
  if (place < 0) return displayOfSide(voice.side);
  return { speaker: voice.side, colorVariant: place === 0 ? "yellow" : "red" };
}
