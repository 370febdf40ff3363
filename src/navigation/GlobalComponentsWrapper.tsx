import { lazy, startTransition, Suspense, useEffect, useState } from "react";
import { useAreSavedPhrasesRead } from "#/state/savedPhrases";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { useAppSelector } from "#/state/storeAccess";
import { LoadingOverlay } from "#/design/overlays/LoadingOverlay";
import { useBackPress } from "#/design/overlays/useBackPress";
import { BottomSheets } from "#/design/sheets/BottomSheets";
import { ContentHighlightDataHandler } from "#/discovery/highlights/ContentHighlightDataHandler";
import { ContentGroupsDataHandler } from "#/texts/ContentGroupsDataHandler";
import { sheets } from "./globalSheets";
import { loadUntilThere } from "./loadUntilThere";

const GlobalOverlays = lazy(async () => {
  const room = await loadUntilThere(() => import("./GlobalOverlays"));
  return { default: room.GlobalOverlays };
});

/** What it covers can't be left by the back key either: its end would lead away from another screen. */
function LoadingCover() {
  useBackPress(() => true);
  return <LoadingOverlay />;
}

/** What any part of the app may show through the store, the lowest first. */
export function GlobalComponentsWrapper() {
  const showLoadingOverlay = useAppSelector((state) => state.ui.showLoadingOverlay);
  const arePhrasesRead = useAreSavedPhrasesRead();
  // Until the first screen stands, nothing else may take its time.
  const [areOverlaysReady, setAreOverlaysReady] = useState(false);
  useEffect(
    () =>
      runAfterStartupCompletionInteractions(() => startTransition(() => setAreOverlaysReady(true))),
    [],
  );
  return (
    <>
      {arePhrasesRead && <ContentGroupsDataHandler />}
      {arePhrasesRead && areOverlaysReady && <ContentHighlightDataHandler />}
      {areOverlaysReady && <BottomSheets sheets={sheets} />}
      {showLoadingOverlay && <LoadingCover />}
      {areOverlaysReady && (
        <Suspense fallback={null}>
          <GlobalOverlays />
        </Suspense>
      )}
    </>
  );
}
