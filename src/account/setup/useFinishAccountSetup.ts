import { useCallback, useEffect, useRef, useState } from "react";
import { useAppSelector } from "#/state/storeAccess";
import { selectUserInfo } from "#/organization/accountSection";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing } from "#/services/answerReaders";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { reloadUserInfo } from "./reloadUserInfo";

async function completeSetup(): Promise<boolean> {
  const answer = await askBackend(ApiEndpoints.setAccountSetupCompleted(), readNothing, {
    method: Methods.POST,
  });
  if (answer.ok) amplitudeLogger.logAccountSetupCompleted();
  else if (answer.why !== "unreachable") return false;
  return reloadUserInfo((userInfo) => userInfo.isAccountSetupCompleted === true);
}

/**
 * Marks the setup of a new account as finished: once by itself if the user has consented to marketing mails,
 * otherwise when called. Enabled while the setup of the signed-in user is unfinished.
 */
export function useFinishAccountSetup(enabled: boolean) {
  const userInfo = useAppSelector(selectUserInfo);
  const userId = userInfo?.id;
  const needsMarketingConsent = !!userInfo && userInfo.isConsentingToEmailMarketing !== true;
  const [status, setStatus] = useState<"idle" | "running" | "failed">("idle");
  const [isLeftForLater, setIsLeftForLater] = useState(false);
  const wasAttempted = useRef(false);
  // The current run. Cleared with the user's session, so that a late answer is ignored.
  const current = useRef<symbol>(undefined);

  useEffect(() => {
    if (!enabled) return;
    return () => {
      wasAttempted.current = false;
      current.current = undefined;
      setStatus("idle");
      setIsLeftForLater(false);
    };
  }, [enabled, userId]);

  const finishAccountSetup = useCallback(async () => {
    if (!enabled || current.current) return;
    const run = Symbol("run");
    current.current = run;
    wasAttempted.current = true;
    setStatus("running");
    const isCompleted = await completeSetup();
    if (current.current !== run) return;
    current.current = undefined;
    setStatus(isCompleted ? "idle" : "failed");
  }, [enabled]);

  useEffect(() => {
    if (enabled && userId && !needsMarketingConsent && !wasAttempted.current)
      void finishAccountSetup();
  }, [enabled, userId, needsMarketingConsent, finishAccountSetup]);

  return {
    needsMarketingConsent,
    finishAccountSetup,
    isFinishingAccountSetup: status === "running",
    hasFinishError: status === "failed",
    /** Opens the app with an unfinished setup. The next start asks again. */
    isLeftForLater,
    leaveForLater: () => setIsLeftForLater(true),
  };
}
