import { type ReactNode, useEffect } from "react";
import { fetchYourLibraryItems } from "#/organization/accountSection";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { getStore } from "#/state/storeHandle";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { fetchPersonalPlaylists } from "./playlistsSection";

/** Fetches the user's playlists and library beside the start. */
export function PersonalizationLoader({ children }: { children: ReactNode }) {
  const dispatch = useAppDispatch();
  const isSignedIn = useAppSelector((state) => state.auth.isSignedIn);
  useEffect(() => {
    if (!isSignedIn) return;
    const fetchAll = () => {
      dispatch(fetchPersonalPlaylists());
      dispatch(fetchYourLibraryItems());
    };
    // Read now: that the user has entered the app since is no reason to ask again.
    if (selectHasEnteredApp(getStore().getState()))
      return runAfterStartupCompletionInteractions(fetchAll);
    fetchAll();
  }, [dispatch, isSignedIn]);
  return children;
}
