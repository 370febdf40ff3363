import type { SpeakerColorVariant } from "#/live_translate/look/bubblePalettes";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";

export type Speaker = LiveTranslateRole | "unknown";

/** Which of the hub's voices sit on which side, in the order in which they were first heard. */
export type ConversationTranscriberSpeakerAssignments = readonly {
  speakerId: string;
  side: LiveTranslateRole;
  isSettled: boolean;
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
 * Takes down a voice. It keeps its side from its first finished turn on, also when it speaks the other language. Until
 * then it follows the language that is heard: a first "No" may be either side's.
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
