/*
 * Ties the messaging service to the user in the store. The steps depend on each other: the first
 * user id starts the initialization, then the identity is synchronized, and only after that is
 * there an event user for whom screens are reported and the push prompt may appear. When the user
 * changes, the event user is null until the new identity has been accepted. Failures are
 * swallowed, and refs remember what was done so that it isn't repeated.
 */
import { type ReactNode, useEffect, useMemo, useRef, useState } from "react";
import { selectCurrentRouteParams, selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { appState } from "#/platform/appState";
import { target } from "#/platform/target";
import { EnvironmentConfig } from "#/services/environment";
import { type PushPermission, PushPermissionContext } from "#/services/PushPermission";
import { setCustomerIoEventUser, syncCustomerIoIdentity } from "#/services/telemetry/messaging";
import { outlets } from "#/services/telemetry/outlets";

const settings = {
  cdpApiKey: EnvironmentConfig.CUSTOMERIO_CDP_API_KEY,
  region: "EU",
  logLevel: "error",
  trackApplicationLifecycleEvents: true,
  inApp: { siteId: EnvironmentConfig.CUSTOMER_IO_SITE_ID },
  screenViewUse: "inApp",
};

const nothing = () => {};

/** Initialises the messaging service for the first user. After a failure it tries again when the user changes. */
function useInitialization(userId: string | null): boolean {
  const userInfo = useAppSelector((state) => state.account.userInfo);
  const hasStarted = useRef(false);
  const [isInitialized, setIsInitialized] = useState(false);
  useEffect(() => {
    if (hasStarted.current || userId === null) return;
    // Set before the asynchronous start, so a change of user meanwhile doesn't initialize twice.
    // `userInfo` is a dependency so that a new object with the same id can also bring a retry
    // after a failure.
    hasStarted.current = true;
    // Starting inside `then` turns an error thrown directly by the outlet into a rejection, which
    // `catch` handles.
    Promise.resolve()
      .then(() => outlets.customerIo.initialize(settings))
      .then(() => setIsInitialized(true))
      .catch(() => {
        hasStarted.current = false;
      });
  }, [userId, userInfo]);
  return isInitialized;
}

/** Identifies the signed-in user to the service. Gives the user's id once that has succeeded. */
function useIdentity(userId: string | null, isInitialized: boolean): string | null {
  const language = useAppSelector((state) => selectUserLanguage(state)?.languageCode);
  const [identifiedUser, setIdentifiedUser] = useState<string | null>(null);
  const lastSynchronized = useRef<string | null>(null);
  const latestRun = useRef(0);
  useEffect(() => {
    if (!isInitialized) return;
    const traits =
      userId === null ? {} : { lmr_app_language: language, lmr_platform_last_seen_in_app: target };
    const wanted = JSON.stringify([userId, traits]);
    if (wanted === lastSynchronized.current) return;
    // Forgotten until the new run succeeds. After a failure it stays null, so the next change of
    // user or language synchronizes even if the values equal the earlier ones.
    lastSynchronized.current = null;
    latestRun.current += 1;
    const run = latestRun.current;
    // A new language keeps the same user identified while the traits are sent; another user is
    // unset at once.
    setIdentifiedUser((known) => (known === userId ? known : null));
    syncCustomerIoIdentity(userId, traits)
      .then(() => {
        // If run 1 for one user ends after run 2 for another has begun, its result is dropped and
        // can't bring back the earlier user.
        if (run !== latestRun.current) return;
        lastSynchronized.current = wanted;
        setIdentifiedUser(userId);
      })
      .catch(nothing);
  }, [userId, language, isInitialized]);
  return identifiedUser;
}

/** A component of its own, so that a change of screen doesn't redraw the app. */
function ScreenReporter({ eventUser }: { eventUser: string | null }) {
  const screen = useAppSelector((state) => selectCurrentRouteParams(state)?.name);
  const lastReported = useRef<string | null>(null);
  useEffect(() => {
    if (eventUser === null) {
      // Forgetting the screen lets it be reported again for the next user, even if it hasn't
      // changed.
      lastReported.current = null;
    } else if (screen && screen !== lastReported.current) {
      lastReported.current = screen;
      Promise.resolve()
        .then(() => outlets.customerIo.screen(screen))
        .catch(() => {
          // A failed report is forgotten only if no other screen has been reported since. It is
          // sent again when the effect next runs, not at once.
          if (lastReported.current === screen) lastReported.current = null;
        });
    }
  }, [eventUser, screen]);
  return null;
}

/** Connects the messaging service with the signed-in user, and offers its push prompt to the views inside. */
export function CustomerIoSetup({ children }: { children: ReactNode }) {
  const id = useAppSelector((state) => state.account.userInfo?.id);
  // A missing or blank id becomes null, which means signed out; " anna " becomes "anna".
  const userId = String(id ?? "").trim() || null;
  const lastPrompted = useRef<string | null>(null);

  const isInitialized = useInitialization(userId);
  const identifiedUser = useIdentity(userId, isInitialized);
  // Right after a change of user, `identifiedUser` still holds the old id for one render. The
  // comparison keeps events from going out under the wrong user.
  const eventUser = isInitialized && identifiedUser === userId ? userId : null;

  useEffect(() => {
    setCustomerIoEventUser(eventUser);
    // Runs before the next user is set and on unmounting, so no user stays behind.
    return () => setCustomerIoEventUser(null);
  }, [eventUser]);

  const pushPermission = useMemo<PushPermission>(
    () => ({
      async requestPushPermission() {
        if (
          eventUser === null ||
          appState.current() !== "active" ||
          lastPrompted.current === eventUser
        )
          return;
        // Set before the prompt opens, so a second request meanwhile does nothing. Only the latest
        // user is remembered, and a failure allows another attempt.
        lastPrompted.current = eventUser;
        try {
          await outlets.customerIo.showPromptForPushNotifications();
        } catch {
          if (lastPrompted.current === eventUser) lastPrompted.current = null;
        }
      },
    }),
    [eventUser],
  );

  return (
    <PushPermissionContext.Provider value={pushPermission}>
      <ScreenReporter eventUser={eventUser} />
      {children}
    </PushPermissionContext.Provider>
  );
}
