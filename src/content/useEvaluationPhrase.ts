import { useMemo, useState } from "react";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { useAppSelector } from "#/state/storeAccess";
import { usePhrases } from "./usePhrases";

export interface EvaluationPhrase {
  isEvaluationPhrase: boolean;
  /** When the phrase was opened, in ms: tells one use of it from the next. */
  evaluationInstanceId: number | undefined;
  extendedLoggingPermitted: boolean;
}

interface Use {
  labelId?: number;
  startedAt?: number;
}
const startUse = (labelId?: number): Use =>
  labelId === undefined ? {} : { labelId, startedAt: Date.now() };

/** What is recorded with the open phrase of a list; -1 when none is open. */
export function useEvaluationPhrase(labelId: number): EvaluationPhrase {
  const labelIds = useMemo(() => [labelId], [labelId]);
  const phrase = usePhrases(labelIds)[0]?.sourceTranslation;
  const isEvaluationPhrase = phrase?.isEvaluationPhrase ?? false;
  const extendedLoggingPermitted = useAppSelector(selectCurrentOrganization) !== null;

  const usedId = isEvaluationPhrase ? labelId : undefined;
  const [use, setUse] = useState<Use>({});
  if (use.labelId !== usedId) setUse(startUse(usedId));
  return { isEvaluationPhrase, evaluationInstanceId: use.startedAt, extendedLoggingPermitted };
}
