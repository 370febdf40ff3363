import { FullscreenTranslation } from "#/design/overlays/FullscreenTranslation";
import { Popup } from "#/design/overlays/Popup";
import { Snackbar } from "#/design/overlays/Snackbar";

/** Overlays that any part of the app can show through the store. */
export function GlobalOverlays() {
  return (
    <>
      <Popup />
      <FullscreenTranslation />
      <Snackbar />
    </>
  );
}
