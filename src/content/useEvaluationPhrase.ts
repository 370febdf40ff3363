import { useMemo, useState } from "react";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { useAppSelector } from "#/state/storeAccess";
import { usePhrases } from "./usePhrases";

export interface EvaluationPhrase {
  isEvaluationPhrase: boolean;
  /** The time in ms at which the phrase was opened. Identifies this use of it. */
  evaluationInstanceId: number | undefined;
  extendedLoggingPermitted: boolean;
}

interface Use {
  labelId?: number;
  startedAt?: number;
}
const startUse = (labelId?: number): Use =>
  labelId === undefined ? {} : { labelId, startedAt: Date.now() };

/** The evaluation data of a list's open phrase. `labelId` is -1 if none is open. */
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
