import { type ReactNode, useEffect } from "react";
import { runBesideStartup } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { fetchLabelImages } from "./labelImagesSection";

/** Loads the pictures of the phrases, behind everything else for a returning user. */
export function LabelImagesLoader({ children }: { children: ReactNode }): ReactNode {
  const dispatch = useAppDispatch();
  const isSignedIn = useAppSelector((state) => state.auth.isSignedIn);
  const organizationId = useAppSelector((state) => state.account.organization?.id);

  useEffect(() => {
    if (isSignedIn) return runBesideStartup(() => dispatch(fetchLabelImages()));
  }, [dispatch, isSignedIn, organizationId]);

  return children;
}
