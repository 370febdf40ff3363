import { type ReactNode, useEffect } from "react";
import { runBesideStartup } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { fetchLabelImages } from "./labelImagesSection";

/** Loads the pictures of the phrases. For a returning user they are loaded after the start. */
export function LabelImagesLoader({ children }: { children: ReactNode }): ReactNode {
  const dispatch = useAppDispatch();
  const isSignedIn = useAppSelector((state) => state.auth.isSignedIn);
  const organizationId = useAppSelector((state) => state.account.organization?.id);

  useEffect(() => {
    if (isSignedIn) return runBesideStartup(() => dispatch(fetchLabelImages()));
  }, [dispatch, isSignedIn, organizationId]);

  return children;
}
