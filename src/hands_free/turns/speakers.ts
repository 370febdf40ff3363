import type { SpeakerColorVariant } from "#/live_translate/look/bubblePalettes";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";

export type Speaker = LiveTranslateRole | "unknown";

/** The side of each speaker, in the order in which they were first heard. */
export type ConversationTranscriberSpeakerAssignments = readonly {
  speakerId: string;
  side: LiveTranslateRole;
  isSettled: boolean;
}[];

/** By hub session, since each session numbers its speakers anew. */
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
 * Assigns a speaker to a side. From the first finished turn on the side stays, even if the speaker uses the other
 * language. Until then it follows the recognised language, since a first "No" may belong to either side.
 */
export function assignConversationTranscriberSpeakerForScope(
  byScope: SpeakerAssignmentsByScope,
  scope: string,
  speakerId: string | undefined,
  side: Speaker,
  isSettled: boolean,
): SpeakerAssignmentsByScope {
  const voices = byScope[scope] ?? [];
  const known = voices.find((voice) => voice.speakerId === speakerId);
  if (!speakerId || side === "unknown" || known?.isSettled) return byScope;
  if (known?.side === side && !isSettled) return byScope;
  const others = voices.filter((voice) => voice !== known);
  const isFull =
    others.length >= MOST_IN_ALL ||
    others.filter((voice) => voice.side === side).length >= MOST_PER_SIDE;
  if (isFull) return byScope;
  const voice = { speakerId, side, isSettled };
  const next = known ? voices.map((it) => (it === known ? voice : it)) : [...voices, voice];
  return { ...byScope, [scope]: next };
}

interface ConversationTranscriberSpeakerDisplay {
  speaker: Speaker;
  colorVariant: SpeakerColorVariant;
}

const sideColors: Record<Speaker, SpeakerColorVariant> = {
  driver: "green",
  responder: "blue",
  unknown: "neutral",
};

/** The display of a side, for texts without a speaker id. */
export const displayOfSide = (speaker: Speaker): ConversationTranscriberSpeakerDisplay => ({
  speaker,
  colorVariant: sideColors[speaker],
});

/** The first speaker of each side has the side's colour, the next one of either side is yellow, the last one red. */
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
