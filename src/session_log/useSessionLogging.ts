import { useEffect, useSyncExternalStore } from "react";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { isOrganizationOpen } from "#/organization/fetchOrganizations";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { resolveSessionLogging, sessionLoggingFlag } from "./logTranslationToSession";
import { flushPendingLogs } from "./pendingLogs";
import {
  logEntry,
  selectSessionLoggingActiveSessionId,
  selectSessionLoggingUserSettings,
} from "./sessionLoggingSection";

/** Whether the user has a session log, and whether it is being written. Once it is, what has waited for it gets in. */
export function useSessionLogging() {
  const dispatch = useAppDispatch();
  const organization = useAppSelector(selectCurrentOrganization);
  const userSettings = useAppSelector(selectSessionLoggingUserSettings);
  const isFeatureOn = useFeatureFlag({
    ...sessionLoggingFlag,
    // The first organization is no change from another one.
    refetchOnChange: organization ? [organization.id] : [],
  });
  const logging = resolveSessionLogging(organization, userSettings.enabled, isFeatureOn);
  const { enabled } = logging;
  // Each change of the store can bring the answer.
  const isOpen = useSyncExternalStore(getStore().subscribe, isOrganizationOpen);
  useEffect(() => {
    if (!enabled || isOpen) return;
    for (const entry of flushPendingLogs()) dispatch(logEntry(entry));
  }, [enabled, isOpen, organization?.id, dispatch]);
  const activeSessionId = useAppSelector(selectSessionLoggingActiveSessionId);
  return { ...logging, activeSessionId };
}
