import { type ReactNode, useEffect } from "react";
import { fetchYourLibraryItems } from "#/organization/accountSection";
import { runBesideStartup } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { fetchPersonalPlaylists } from "./playlistsSection";

/** Fetches the user's playlists and library, without delaying the start. */
export function PersonalizationLoader({ children }: { children: ReactNode }) {
  const dispatch = useAppDispatch();
  const isSignedIn = useAppSelector((state) => state.auth.isSignedIn);
  useEffect(() => {
    if (!isSignedIn) return;
    return runBesideStartup(() => {
      dispatch(fetchPersonalPlaylists());
      dispatch(fetchYourLibraryItems());
    });
  }, [dispatch, isSignedIn]);
  return children;
}
