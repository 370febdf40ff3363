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

const isLabel = (label: PhraseLabel | null | undefined): label is PhraseLabel =>
  typeof label?.id === "number" && Array.isArray(label.variants);

/** An answer without both is no match. */
const readMatch = readRecord<ExactPhraseMatch>(
  ({ exactMatchedSourceLabel, exactMatchedTargetLabel }) =>
    isLabel(exactMatchedSourceLabel) && isLabel(exactMatchedTargetLabel)
      ? { exactMatchedSourceLabel, exactMatchedTargetLabel }
      : undefined,
);

interface PhraseQuestion {
  text: string;
  sourceCultureCode: Culture;
  targetCultureCode: Culture;
  organizationId?: Id;
}

/** The verified phrase that says just this in both languages. Nothing when there is none or the question failed. */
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
