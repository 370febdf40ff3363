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

/**
 * Tells whether the user has a session log and whether it is on. Once it is, translations that have waited are logged.
 */
export function useSessionLogging() {
  const dispatch = useAppDispatch();
  const organization = useAppSelector(selectCurrentOrganization);
  const userSettings = useAppSelector(selectSessionLoggingUserSettings);
  const isFeatureOn = useFeatureFlag({
    ...sessionLoggingFlag,
    // Becoming known isn't a change of organization.
    refetchOnChange: organization ? [organization.id] : [],
  });
  const logging = resolveSessionLogging(organization, userSettings.enabled, isFeatureOn);
  const { enabled } = logging;
  // Checked after each change of the store.
  const isOpen = useSyncExternalStore(getStore().subscribe, isOrganizationOpen);
  useEffect(() => {
    if (!enabled || isOpen) return;
    for (const entry of flushPendingLogs()) dispatch(logEntry(entry));
  }, [enabled, isOpen, organization?.id, dispatch]);
  const activeSessionId = useAppSelector(selectSessionLoggingActiveSessionId);
  return { ...logging, activeSessionId };
}
