import { useEffect, useLayoutEffect } from "react";
import { fontsReady } from "#/design/browserPage";
import { whenIdle, nextFrame } from "#/platform/scheduling";
import { splashScreen } from "#/platform/splashScreen";
import { isWebBuild } from "#/platform/target";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { startupWarmupRequested } from "#/state/startupActions";
import {
  markStartupLoaderHidden,
  runAfterStartupCompletionInteractions,
} from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";

/** A slow network must not keep a finished screen hidden for the sake of its font. */
const LONGEST_WAIT_FOR_FONTS_MS = 800;

function whenFontsReady(task: () => void): () => void {
  let isDue = true;
  const run = () => {
    if (isDue) task();
    isDue = false;
  };
  const limit = setTimeout(run, LONGEST_WAIT_FOR_FONTS_MS);
  void fontsReady.then(run, run);
  return () => {
    isDue = false;
    clearTimeout(limit);
  };
}

/** Hides the splash screen once the first screen is drawn, and marks the start-up as complete. */
export function useStartupEnd(): void {
  const dispatch = useAppDispatch();
  const appFinishedLoading = useAppSelector((state) => state.ui.appFinishedLoading);

  useLayoutEffect(() => {
    if (!appFinishedLoading) return undefined;
    let cancelFrame = () => {};
    const cancelWait = whenFontsReady(() => {
      splashScreen.hide();
      cancelFrame = nextFrame(() => {
        if (isWebBuild) markStartupLoaderHidden();
        else cancelFrame = nextFrame(() => markStartupLoaderHidden());
      });
    });
    return () => {
      cancelWait();
      cancelFrame();
    };
  }, [appFinishedLoading]);

  useEffect(() => {
    if (!appFinishedLoading) return undefined;
    const warmUp = () => {
      dispatch(startupWarmupRequested());
      void amplitudeLogger.validateFirstInstall();
    };
    // Read once: entering the app later must neither cancel this nor run it twice.
    const hasEnteredApp = selectHasEnteredApp(getStore().getState());
    return hasEnteredApp ? runAfterStartupCompletionInteractions(warmUp) : whenIdle(warmUp);
  }, [appFinishedLoading, dispatch]);
}
