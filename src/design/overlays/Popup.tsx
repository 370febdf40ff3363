/*
 * Keeps a local copy of the popup's content, because the store drops it at once while the closing
 * fade still has to draw it.
 */
import { useEffect, useState } from "react";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { CenteredModal, CLOSE_POPUP_ANIMATION_TIME } from "./CenteredModal";
import { closePopup } from "./popupSection";

/** Draws the popup of the store. */
export function Popup() {
  const { content, onClose, ...look } = useAppSelector((state) => state.popup);
  const dispatch = useAppDispatch();
  const [shown, setShown] = useState({ content, count: 0, isReplacement: false });
  // Set while rendering, so the old content is never painted again. The new count changes the key
  // and mounts a fresh modal, which skips the fade-in if it replaces another.
  if (content && content !== shown.content)
    setShown({ content, count: shown.count + 1, isReplacement: shown.content !== undefined });

  const isClosing = !content && shown.content !== undefined;
  useEffect(() => {
    if (!isClosing) return;
    // Keeps `count`, so the next popup gets a new key.
    const remove = () => setShown((last) => ({ ...last, content: undefined }));
    const timer = setTimeout(remove, CLOSE_POPUP_ANIMATION_TIME);
    return () => clearTimeout(timer);
  }, [isClosing]);

  if (!shown.content) return null;
  return (
    <CenteredModal
      key={shown.count}
      {...look}
      fadesIn={!shown.isReplacement}
      triggerCloseAnimation={isClosing}
      onBack={() => dispatch(closePopup())}
      onClose={() => {
        onClose?.();
        dispatch(closePopup());
      }}
    >
      {shown.content}
    </CenteredModal>
  );
}
