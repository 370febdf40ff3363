import { useCallback, useEffect } from "react";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import {
  logTranslation,
  resolveSessionLogging,
  sessionLoggingFlag,
  type SessionLogTranslation,
} from "./logTranslation";
import { flushPendingLogs } from "./pendingLogs";
import {
  logEntry,
  selectSessionLoggingActiveSessionId,
  selectSessionLoggingUserSettings,
} from "./sessionLoggingSection";

/** Whether the user has a session log, and whether it is being written. */
export function useSessionLoggingState() {
  const organization = useAppSelector(selectCurrentOrganization);
  const userSettings = useAppSelector(selectSessionLoggingUserSettings);
  const activeSessionId = useAppSelector(selectSessionLoggingActiveSessionId);
  const isFeatureOn = useFeatureFlag({
    ...sessionLoggingFlag,
    // The first organization is no change from another one.
    refetchOnChange: organization ? [organization.id] : [],
  });
  return {
    ...resolveSessionLogging(organization, userSettings.enabled, isFeatureOn),
    activeSessionId,
  };
}

/** For every screen that shows or plays translations: `logTranslationToSession` takes each of them. */
export function useSessionLogging() {
  const dispatch = useAppDispatch();
  const { enabled, featureAvailable, activeSessionId, disableViaOrganization } =
    useSessionLoggingState();
  useEffect(() => {
    if (enabled) for (const entry of flushPendingLogs()) dispatch(logEntry(entry));
  }, [enabled, dispatch]);
  const logTranslationToSession = useCallback(
    (translation: SessionLogTranslation) => {
      dispatch(logTranslation(translation));
    },
    [dispatch],
  );
  return {
    logTranslationToSession,
    enabled,
    featureAvailable,
    activeSessionId,
    disableViaOrganization,
  };
}
