import { lazy, startTransition, Suspense, useEffect, useState } from "react";
import { useAreSavedPhrasesRead } from "#/state/savedPhrases";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { setShowLoadingOverlay } from "#/state/uiSection";
import { AboveScreens } from "#/design/overlays/covering";
import { LoadingCover } from "#/design/overlays/LoadingOverlay";
import { BottomSheets } from "#/design/sheets/BottomSheets";
import { ContentHighlightDataHandler } from "#/discovery/highlights/ContentHighlightDataHandler";
import { ContentGroupsDataHandler } from "#/texts/ContentGroupsDataHandler";
import { sheets } from "./globalSheets";
import { loadUntilThere } from "./loadUntilThere";

const GlobalOverlays = lazy(async () => {
  const room = await loadUntilThere(() => import("./GlobalOverlays"));
  return { default: room.GlobalOverlays };
});

/** What any part of the app can show through the store, the lowest layer first. */
export function GlobalComponentsWrapper() {
  const dispatch = useAppDispatch();
  const showLoadingOverlay = useAppSelector((state) => state.ui.showLoadingOverlay);
  const arePhrasesRead = useAreSavedPhrasesRead();
  // Overlays are mounted after the first screen, so as not to delay it.
  const [areOverlaysReady, setAreOverlaysReady] = useState(false);
  useEffect(
    () =>
      runAfterStartupCompletionInteractions(() => startTransition(() => setAreOverlaysReady(true))),
    [],
  );
  return (
    <AboveScreens value>
      {arePhrasesRead && <ContentGroupsDataHandler />}
      {arePhrasesRead && areOverlaysReady && <ContentHighlightDataHandler />}
      {areOverlaysReady && <BottomSheets sheets={sheets} />}
      {showLoadingOverlay && (
        <LoadingCover onClose={() => dispatch(setShowLoadingOverlay(false))} />
      )}
      {areOverlaysReady && (
        <Suspense fallback={null}>
          <GlobalOverlays />
        </Suspense>
      )}
    </AboveScreens>
  );
}
