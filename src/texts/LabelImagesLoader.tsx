import { type ReactNode, useEffect } from "react";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { fetchLabelImages } from "./labelImagesSection";

/** Loads the pictures of the phrases, behind everything else for a returning user. */
export function LabelImagesLoader({ children }: { children: ReactNode }): ReactNode {
  const dispatch = useAppDispatch();
  const isSignedIn = useAppSelector((state) => state.auth.isSignedIn);
  const organizationId = useAppSelector((state) => state.account.organization?.id);

  useEffect(() => {
    if (!isSignedIn) return undefined;
    // Read now: that the user has entered the app since is no reason to ask again.
    if (selectHasEnteredApp(getStore().getState()))
      return runAfterStartupCompletionInteractions(() => dispatch(fetchLabelImages()));
    dispatch(fetchLabelImages());
    return undefined;
  }, [dispatch, isSignedIn, organizationId]);

  return children;
}
