import type { Interaction } from "./Interaction";
import type { ReplayOptions } from "./orchestratorContract";
import { resolvedSegmentLanguage, type ConversationSegment } from "./segments/ConversationSegment";

interface ReplayedPart {
  segment: ConversationSegment;
  /** Its own words, not their translation. */
  isSource: boolean;
  /** Of its speech. */
  language: string;
}

/** The playable parts of the segment's bubble; none if the segment itself isn't playable. */
export function partsToReplay(
  segments: ConversationSegment[],
  { segmentId, bubbleId }: ConversationSegment,
  playSource: boolean,
): ReplayedPart[] {
  const parts = segments
    .filter(
      (member) =>
        (member.segmentId === segmentId || (bubbleId && member.bubbleId === bubbleId)) &&
        member.committed &&
        resolvedSegmentLanguage(member.language),
    )
    .map((segment): ReplayedPart => {
      const { translation, language } = segment;
      const isSource = !translation || (playSource && segment.segmentId === segmentId);
      return {
        segment,
        isSource,
        language: isSource ? resolvedSegmentLanguage(language) : translation.language,
      };
    });
  return parts.some(({ segment }) => segment.segmentId === segmentId) ? parts : [];
}

/** Plays a bubble again. Completes when it was played or interrupted. */
export async function replayBubble(
  interaction: Interaction,
  parts: ReplayedPart[],
  { confirmLanguage }: ReplayOptions,
): Promise<void> {
  const { lab, speaking, translating, hearing } = interaction;
  const replayed = new Set(parts.map(({ segment }) => segment.segmentId));
  const isWanted = () => !interaction.isOver && interaction.replayed === replayed;
  interaction.replayed = replayed;
  speaking.awaitsNewSpeech = false;
  try {
    for (const { segment, isSource, language } of parts) {
      if (!isWanted()) return;
      const key = translating.cacheKey(segment, isSource);
      lab.turns.end(segment.turnId);
      if (lab.speech.has(segment.segmentId, key)) continue;
      if (lab.speech.prepareCached(segment.segmentId, key)) continue;
      const isConfirmed = (await confirmLanguage?.(language)) ?? true;
      if (!isWanted() || !isConfirmed) return;
      if (!interaction.session) await interaction.openSession();
      if (isWanted()) translating.prepareSpeech(segment, isSource);
    }
    hearing?.cutOff();
    await hearing?.finishTurn();
    await lab.speech.waitForPreparation();
    if (isWanted()) await speaking.speak();
  } catch (error) {
    lab.fail(interaction, error);
  } finally {
    if (interaction.replayed === replayed) interaction.replayed = undefined;
    void speaking.speak();
  }
}
