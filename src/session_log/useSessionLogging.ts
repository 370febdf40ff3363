import { useCallback, useEffect, useSyncExternalStore } from "react";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { isOrganizationOpen } from "#/organization/fetchOrganizations";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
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
  const organizationId = useAppSelector((state) => selectCurrentOrganization(state)?.id);
  // Each change of the store can bring the answer.
  const isOpen = useSyncExternalStore(getStore().subscribe, isOrganizationOpen);
  useEffect(() => {
    if (!enabled || isOpen) return;
    for (const entry of flushPendingLogs(getStore().getState())) dispatch(logEntry(entry));
  }, [enabled, isOpen, organizationId, dispatch]);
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
