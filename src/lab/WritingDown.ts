/*
 * Turns recognised text into conversation segments and decides who gets the operation that came
 * with it. `write` reconciles a text with the segments already there and hands the resulting
 * segment to `translating`, or cancels the operation when nothing is left to translate. On the
 * way, a change of speaker can split the turn, and segments without a known language can take over
 * that of their bubble. `resolveLanguage` stands apart from this path: it reads the conversation
 * but changes nothing in it.
 */
import type { PipelineOperation } from "#/offline/contract/PipelineOperation";
import type { TranscriptionResult } from "#/offline/contract/pipelineExecutor";
import type { InteractionContext } from "./InteractionContext";
import { resolvedSegmentLanguage, type ConversationSegment } from "./segments/ConversationSegment";
import { groupConversationSegments } from "./segments/groupConversationSegments";
import { majorityBubbleLanguage } from "./segments/majorityBubbleLanguage";
import { speakerOf } from "./segments/speakerOf";

/** Makes segments of the recogniser's texts, and has them translated. */
export class WritingDown {
  readonly #interaction: InteractionContext;

  constructor(interaction: InteractionContext) {
    this.#interaction = interaction;
  }

  write(result: TranscriptionResult, operation: PipelineOperation): void {
    const segment = this.#addSegment(result);
    // Not awaited, so further texts can be written while this one is being translated.
    if (segment) void this.#interaction.translating.translate(segment, operation);
    else operation.cancel();
  }

  /** Replaces an uncertain language by the one that the same speaker certainly used just before. */
  resolveLanguage(result: TranscriptionResult): TranscriptionResult {
    if (!result.languageUncertain) return result;
    const { conversation, turns } = this.#interaction.lab;
    const turnId = turns.at(result.offsetMs);
    // The latest committed segment of the turn with a confirmed language. With such segments at
    // 1000 and 3000 ms and a result at 4000 ms, it is the one at 3000. A segment without an offset
    // counts as infinitely late and drops out, so the sort can rely on offsets.
    const anchor = conversation.segments
      .filter(
        (segment) =>
          segment.turnId === turnId &&
          segment.committed &&
          segment.language.status === "confirmed" &&
          (segment.offsetMs ?? Infinity) < result.offsetMs,
      )
      .sort((one, other) => one.offsetMs! - other.offsetMs!)
      .at(-1);
    const speaker = speakerOf(result.speakerId);
    // Rules the anchor out only if both speakers are known and differ. If either is unknown, the
    // language is still taken over.
    const isOtherSpeaker = speaker && anchor?.speakerId && anchor.speakerId !== speaker;
    if (!anchor || isOtherSpeaker) return result;
    return { ...result, language: resolvedSegmentLanguage(anchor.language) };
  }

  /** Adds the text to the conversation, and returns its segment if that has to be translated. */
  #addSegment(result: TranscriptionResult): ConversationSegment | undefined {
    const { isOver, lab, settings, hearing, pipeline, translating } = this.#interaction;
    const { conversation, turns } = lab;
    const turnId = turns.at(result.offsetMs);
    if (isOver) return undefined;
    if (hearing && !hearing.observeText(result, turnId)) return undefined;
    // A cut-off turn takes no more text at all, while a settled one still takes final texts.
    if (turns.isCutOff(turnId) || (!result.final && turns.isSettled(turnId))) return undefined;
    const news = lab.segments.reconcile({
      result,
      segments: conversation.segments,
      languagePair: settings.languagePair,
      turnId,
      speakerDiarization: pipeline.speakerDiarization,
    });
    if (!news) return undefined;
    let { segment } = news;
    // The words need no new translation here: the shown segment is updated, and the undefined
    // result makes `write` cancel the operation.
    if (news.type === "metadata") {
      conversation.change(({ segmentId }) => segmentId === segment.segmentId && segment);
      return undefined;
    }

    const isOtherSpeaker = hearing?.observeSpeaker(result);
    // Moves the segment to the turn that begins at this offset. The copy is no longer the object
    // in `news.segments`, so it has to be swapped in when publishing.
    if (isOtherSpeaker && !turns.hasEnded(segment.turnId))
      segment = { ...segment, turnId: turns.split(segment.turnId, result.offsetMs) };
    translating.retire(news.removedIds);
    conversation.publish({
      segments: news.segments.map((other) => (other === news.segment ? segment : other)),
    });
    // Runs after publishing, because the bubble is built from the conversation's segments. If this
    // segment was inferred, its translation has already begun with an operation of its own, and
    // returning it too would start a second one.
    return this.#inferLanguages(segment) ? undefined : segment;
  }

  /**
   * Models on the device often can't tell the language of a single word: it gets that of the rest of its bubble, and
   * is translated here. Returns whether this was done for the given segment.
   */
  #inferLanguages({ segmentId }: ConversationSegment): boolean {
    const { lab, session, settings, executionMode, translating } = this.#interaction;
    const { conversation, turns, executor } = lab;
    if (executionMode !== "offline" || settings.mode !== "translate" || !session) return false;
    const bubble = groupConversationSegments(conversation.segments).find((members) =>
      members.some((member) => member.segmentId === segmentId),
    );
    const majority = bubble && majorityBubbleLanguage(bubble);
    if (!majority) return false;

    // Only final texts that still lack both a language and a translation. The raised revision
    // makes work on the earlier wording outdated: a result for revision 2 is ignored once the
    // segment is at 3.
    const inferred = bubble
      .filter(
        (member) =>
          member.sourceFinal &&
          !resolvedSegmentLanguage(member.language) &&
          !member.translation &&
          !turns.isInterrupted(member.turnId),
      )
      .map((member): ConversationSegment => ({
        ...member,
        language: { status: "inferred", language: majority.language },
        side: majority.side,
        revision: member.revision + 1,
        committed: false,
      }));
    if (inferred.length === 0) return false;
    // Must come before `translate`, which drops work whose revision differs from the one in the
    // conversation.
    conversation.change((segment) =>
      inferred.find((member) => member.segmentId === segment.segmentId),
    );
    for (const member of inferred) {
      const operation = executor.submitInput(session, {
        inputId: "transcriber",
        value: {
          text: member.sourceText,
          language: majority.language,
          final: true,
          segmentId: member.segmentId,
          revision: member.revision,
        },
      });
      void translating.translate(member, operation);
    }
    // Other members may have been inferred without the given one, which the caller then still has
    // to translate.
    return inferred.some((member) => member.segmentId === segmentId);
  }
}
