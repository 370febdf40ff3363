import { useEffect } from "react";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  selectFullScreenViewer,
  setFullscreenViewerPlaybackAvailability,
  setFullscreenViewerPlaybackLoading,
} from "#/state/uiSection";
import { getFullscreenPlaybackController } from "../fullscreenPlaybackController";

const current = () => getFullscreenPlaybackController()?.current;

/** Gives false when the player is busy. */
function playOrStop(): boolean {
  const controller = current();
  if (!controller || controller.isLoading) return false;
  controller.playOrStop();
  return true;
}

/** The player of what is shown. The store tells when it has changed. */
export function usePlaybackController() {
  // The player is no state of React: it must be read anew at every drawing.
  "use no memo";
  const { hasPlaybackControl, isPlaybackLoading } = useAppSelector(selectFullScreenViewer);
  const dispatch = useAppDispatch();
  const canPlay = current()?.canPlay ?? false;
  const isLoading = current()?.isLoading ?? false;

  useEffect(() => {
    if (hasPlaybackControl !== canPlay) dispatch(setFullscreenViewerPlaybackAvailability(canPlay));
    if (isPlaybackLoading !== isLoading) dispatch(setFullscreenViewerPlaybackLoading(isLoading));
    // Only when the store's side changes: the opener reports changes of its player itself.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [hasPlaybackControl, isPlaybackLoading, dispatch]);

  return { canPlay: hasPlaybackControl && canPlay, current, playOrStop };
}
