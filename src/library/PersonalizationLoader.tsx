import { type ReactNode, useEffect } from "react";
import { fetchYourLibraryItems } from "#/organization/accountSection";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { fetchPersonalPlaylists } from "./playlistsSection";

/** Fetches the user's playlists and library beside the start. */
export function PersonalizationLoader({ children }: { children: ReactNode }) {
  const dispatch = useAppDispatch();
  const isSignedIn = useAppSelector((state) => state.auth.isSignedIn);
  const hasEnteredApp = useAppSelector(selectHasEnteredApp);
  useEffect(() => {
    if (!isSignedIn) return;
    const fetchAll = () => {
      dispatch(fetchPersonalPlaylists());
      dispatch(fetchYourLibraryItems());
    };
    if (hasEnteredApp) return runAfterStartupCompletionInteractions(fetchAll);
    fetchAll();
  }, [dispatch, isSignedIn, hasEnteredApp]);
  return children;
}
