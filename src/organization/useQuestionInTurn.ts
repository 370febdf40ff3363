import { useState } from "react";
import { selectIsSignedIn } from "#/account/authSection";
import type { RootState } from "#/state/RootState";
import { Routes, Tabs } from "#/routes/routes";
import { selectCurrentRouteParams } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";

/** Before a tab has been opened, its route has the tab's own name. */
const firstScreens: readonly string[] = [
  ...Object.values(Tabs),
  Routes.Dashboard,
  Routes.Search,
  Routes.LiveTranslate,
];

const selectIsBetweenTasks = (state: RootState): boolean =>
  firstScreens.includes(selectCurrentRouteParams(state)?.name ?? "");

/**
 * Whether a question may replace the app. At the start and after signing in it does so at once. A later one, for
 * example after a slow response, never covers a screen in use: it waits until the user is back on a tab's first
 * screen.
 */
export function useQuestionInTurn(isDue: boolean, isAppShown = true): boolean {
  const isSignedIn = useAppSelector(selectIsSignedIn);
  const isBetweenTasks = useAppSelector(selectIsBetweenTasks);
  const [isAppInUse, setIsAppInUse] = useState(false);
  const isAsked = isDue && (!isAppInUse || isBetweenTasks);
  const isInUseNow = isSignedIn && isAppShown && !isAsked && (isAppInUse || !isDue);
  if (isInUseNow !== isAppInUse) setIsAppInUse(isInUseNow);
  return isAsked;
}
