import { readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import type { Culture, Id, TranslationVariant } from "#/services/records";

/** A phrase in one language; the id is the same in every language. */
export interface PhraseLabel {
  id: number;
  variants: TranslationVariant[];
}

export interface ExactPhraseMatch {
  exactMatchedSourceLabel: PhraseLabel;
  exactMatchedTargetLabel: PhraseLabel;
}

const hasWords = (variant: Partial<TranslationVariant> | null): boolean =>
  typeof variant?.text === "string" && variant.text.trim() !== "";

/** Keeps only variants with a text. */
const readLabel = (label: PhraseLabel | null | undefined): PhraseLabel | undefined =>
  typeof label?.id === "number" && Array.isArray(label.variants)
    ? { ...label, variants: label.variants.filter(hasWords) }
    : undefined;

/** A response is a match only with both labels and a text in the target language. */
const readMatch = readRecord<ExactPhraseMatch>((answer) => {
  const exactMatchedSourceLabel = readLabel(answer.exactMatchedSourceLabel);
  const exactMatchedTargetLabel = readLabel(answer.exactMatchedTargetLabel);
  return exactMatchedSourceLabel && exactMatchedTargetLabel?.variants.length
    ? { exactMatchedSourceLabel, exactMatchedTargetLabel }
    : undefined;
});

interface PhraseQuestion {
  text: string;
  sourceCultureCode: Culture;
  targetCultureCode: Culture;
  organizationId?: Id;
}

/** Finds the verified phrase with exactly this text. Gives undefined if there is none or the request fails. */
export async function fetchExactPhraseMatch({
  text,
  sourceCultureCode,
  targetCultureCode,
  organizationId,
}: PhraseQuestion): Promise<ExactPhraseMatch | undefined> {
  const answer = await askBackend(ApiEndpoints.getExactPhraseMatch(), readMatch, {
    method: "POST",
    data: {
      text,
      cmsTargetCultureCode: targetCultureCode,
      cmsSourceCultureCode: sourceCultureCode,
    },
    organizationId,
  });
  return answer.ok ? answer.value : undefined;
}
