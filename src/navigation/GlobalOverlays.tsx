import { FullscreenTranslation } from "#/design/overlays/FullscreenTranslation";
import { Popup } from "#/design/overlays/Popup";
import { Snackbar } from "#/design/overlays/Snackbar";

/** What any part of the app may show over its screens. */
export function GlobalOverlays() {
  return (
    <>
      <Popup />
      <FullscreenTranslation />
      <Snackbar />
    </>
  );
}
