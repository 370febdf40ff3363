import { lazy, startTransition, Suspense, useEffect, useState } from "react";
import { runAfterStartupCompletionInteractions } from "#/core/state/startupCompletion";
import { useAppSelector } from "#/core/state/storeAccess";
import { LoadingOverlay } from "#/design/overlays/LoadingOverlay";
import { Popup } from "#/design/overlays/Popup";
import { Snackbar } from "#/design/overlays/Snackbar";
import { BottomSheets } from "#/design/sheets/BottomSheets";
import { ContentGroupsDataHandler } from "#/texts/ContentGroupsDataHandler";
import { sheets } from "./globalSheets";
import { loadUntilThere } from "./loadUntilThere";

const FullscreenTranslation = lazy(async () => {
  const room = await loadUntilThere(() => import("#/design/overlays/FullscreenTranslation"));
  return { default: room.FullscreenTranslation };
});

/** What any part of the app may show through the store, the lowest first. */
export function GlobalComponentsWrapper() {
  const showLoadingOverlay = useAppSelector((state) => state.ui.showLoadingOverlay);
  // Until the first screen stands, nothing else may take its time.
  const [areOverlaysReady, setAreOverlaysReady] = useState(false);
  useEffect(
    () =>
      runAfterStartupCompletionInteractions(() => startTransition(() => setAreOverlaysReady(true))),
    [],
  );
  return (
    <>
      <ContentGroupsDataHandler />
      {areOverlaysReady && <BottomSheets sheets={sheets} />}
      {showLoadingOverlay && <LoadingOverlay />}
      {areOverlaysReady && (
        <>
          <Popup />
          <Suspense fallback={null}>
            <FullscreenTranslation />
          </Suspense>
          <Snackbar />
        </>
      )}
    </>
  );
}
