import type { RootState } from "#/core/store";
import { selectCurrentOrganization, selectUserInfo } from "#/organization/accountSection";
import type { NewSessionLogEntry } from "./sessionLogEntries";

const MOST_PENDING = 25;
let pending: { entry: NewSessionLogEntry; userId: string | undefined }[] = [];

/** Translations made before it is known whether the user has a session log. Never saved. */
export function queuePendingLog(state: RootState, entry: NewSessionLogEntry): void {
  pending = [...pending, { entry, userId: selectUserInfo(state)?.id }].slice(-MOST_PENDING);
}

/** What one user said in one organization never gets into the log of another. Becoming known is no change. */
export function flushPendingLogs(state: RootState): NewSessionLogEntry[] {
  const organizationId = selectCurrentOrganization(state)?.id;
  const own = pending.filter(
    ({ entry, userId }) =>
      userId === selectUserInfo(state)?.id &&
      (entry.organizationId ?? organizationId) === organizationId,
  );
  pending = [];
  return own.map(({ entry }) => ({ ...entry, organizationId }));
}
