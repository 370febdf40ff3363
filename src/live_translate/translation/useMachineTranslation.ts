import { useEffect, useState } from "react";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { useOrganizationSettings } from "#/organization/useOrganizationSettings";
import type { Id, TranslationVariant } from "#/services/records";
import { selectTargetLanguage, selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { useAppText } from "#/texts/appText";
import {
  addMachineTranslationByTranslationId,
  type KeptMachineTranslation,
  selectKeptMachineTranslation,
} from "../liveTranslatePersistedSection";
import { isBelowAccuracyThreshold } from "./accuracy";
import { fetchMachineTranslation, type MachineTranslationResult } from "./fetchMachineTranslation";

/** Everything that a translation depends on. A response is used only for its own request. */
interface Question {
  sourceLanguage: string;
  targetLanguage: string;
  languageCode: string;
  text: string;
  checksum: string;
  organizationId?: Id;
  accuracyThreshold?: number;
}

type Outcome = MachineTranslationResult | "failed";

/** Whether the organization and the patient's language are still those of the request. */
function isStillInForce({ languageCode, organizationId }: Question): boolean {
  const state = getStore().getState();
  return (
    selectTargetLanguage(state)?.languageCode === languageCode &&
    selectCurrentOrganization(state)?.id === organizationId
  );
}

const ask = async (question: Question): Promise<Outcome> =>
  (await fetchMachineTranslation({ ...question, liveTranslateMode: "phrase" })) ?? "failed";

function keep(
  { checksum, languageCode }: Question,
  { translatedText, accuracyScore, translationBlocked }: MachineTranslationResult,
): void {
  if (!checksum || !languageCode) return;
  const { dispatch, getState } = getStore();
  // A withheld translation is saved only to replace an earlier one that may still be shown.
  if (translationBlocked && !selectKeptMachineTranslation(getState(), languageCode, checksum))
    return;
  dispatch(
    addMachineTranslationByTranslationId({
      checksum,
      languageCode,
      translatedText,
      accuracyScore,
    }),
  );
}

/** The text of a kept translation, unless its score is below the threshold. Without a score it is shown. */
function readKept(
  kept: KeptMachineTranslation | string | undefined,
  threshold: number | undefined,
): string | undefined {
  if (kept === undefined) return undefined;
  const { translatedText, accuracyScore }: KeptMachineTranslation =
    typeof kept === "string" ? { translatedText: kept } : kept;
  return isBelowAccuracyThreshold(accuracyScore, threshold) ? undefined : translatedText;
}

interface MachineTranslation {
  /** There is no verified translation, and a machine translation will replace it. */
  willMachineTranslate: boolean;
  isMachineTranslating: boolean;
  machineTranslatedText: string | undefined;
  /** The score is below the organization's threshold. There is no text then. */
  translationBlockedDueToLowAccuracy: boolean;
  /** The error message after a failure, in the user's language. */
  machineTranslationError: string | undefined;
  /** Retries after a failure. */
  updateMachineTranslation: () => void;
}

/** The machine translation of a phrase that has no verified one in the patient's language. */
export function useMachineTranslation(
  targetVariant: TranslationVariant | undefined,
  sourceVariant: TranslationVariant | undefined,
): MachineTranslation {
  const organizationId = useAppSelector(selectCurrentOrganization)?.id;
  const userLanguage = useAppSelector(selectUserLanguage);
  const patientLanguage = useAppSelector(selectTargetLanguage);
  const { liveTranslateAccuracyThreshold: accuracyThreshold, showLiveTranslatePhrases } =
    useOrganizationSettings(patientLanguage);
  const failureText = useAppText("liveTranslate_machineTranslationFailed");

  const willMachineTranslate = !targetVariant && showLiveTranslatePhrases;
  const languageCode = patientLanguage?.languageCode ?? "";
  const checksum = sourceVariant?.soundChecksum ?? "";
  const kept = useAppSelector((state) =>
    willMachineTranslate
      ? readKept(selectKeptMachineTranslation(state, languageCode, checksum), accuracyThreshold)
      : undefined,
  );

  const sourceLanguage = userLanguage?.machineTranslationLanguageCode;
  const targetLanguage = patientLanguage?.machineTranslationLanguageCode;
  const text = sourceVariant?.text;
  const canAsk = willMachineTranslate && !kept && sourceLanguage && targetLanguage && text;
  // Serialized, so that equal requests compare as equal.
  const question = canAsk
    ? JSON.stringify({
        sourceLanguage,
        targetLanguage,
        languageCode,
        text,
        checksum,
        organizationId,
        accuracyThreshold,
      } satisfies Question)
    : undefined;

  const [attempt, setAttempt] = useState(0);
  const [answered, setAnswered] = useState<{
    question: string;
    attempt: number;
    outcome: Outcome;
  }>();

  useEffect(() => {
    if (!question) return;
    const asked = JSON.parse(question) as Question;
    let isLatest = true;
    ask(asked).then((outcome) => {
      if (!isStillInForce(asked)) return;
      if (isLatest) setAnswered({ question, attempt, outcome });
      // Also for a phrase closed meanwhile, so that it is there when the phrase is opened again.
      if (typeof outcome === "object") keep(asked, outcome);
    });
    return () => {
      isLatest = false;
    };
  }, [question, attempt]);

  const outcome =
    answered && answered.question === question && answered.attempt === attempt
      ? answered.outcome
      : undefined;
  const isMachineTranslating = !!question && !outcome;
  const result = typeof outcome === "object" ? outcome : undefined;

  return {
    willMachineTranslate,
    isMachineTranslating,
    machineTranslatedText:
      kept ?? (result?.translationBlocked ? undefined : result?.translatedText),
    translationBlockedDueToLowAccuracy: result?.translationBlocked === true,
    machineTranslationError: outcome === "failed" ? failureText : undefined,
    updateMachineTranslation: () => {
      if (!isMachineTranslating) setAttempt(attempt + 1);
    },
  };
}
