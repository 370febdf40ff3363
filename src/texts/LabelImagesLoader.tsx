import { type ReactNode, useEffect } from "react";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { fetchLabelImages } from "./labelImagesSection";

/** Loads the pictures of the phrases, behind everything else for a returning user. */
export function LabelImagesLoader({ children }: { children: ReactNode }): ReactNode {
  const dispatch = useAppDispatch();
  const hasEnteredApp = useAppSelector(selectHasEnteredApp);
  const organizationId = useAppSelector((state) => state.account.organization?.id);

  useEffect(() => {
    if (hasEnteredApp)
      return runAfterStartupCompletionInteractions(() => dispatch(fetchLabelImages()));
    dispatch(fetchLabelImages());
    return undefined;
  }, [dispatch, hasEnteredApp, organizationId]);

  return children;
}
