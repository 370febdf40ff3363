import { useEffect, useRef, useState } from "react";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { CenteredModal, CLOSE_POPUP_ANIMATION_TIME } from "./CenteredModal";
import { closePopup, popupGone } from "./popupSection";
import { useBackPress } from "./useBackPress";

/** Draws the popup of the store, one at a time. */
export function Popup() {
  const {
    content,
    count,
    isClosing,
    onClose,
    waiting: _,
    ...look
  } = useAppSelector((state) => state.popup);
  const dispatch = useAppDispatch();
  const [shown, setShown] = useState(content);
  if (content && content !== shown) setShown(content);

  useEffect(() => {
    if (!isClosing) return;
    const timer = setTimeout(() => {
      setShown(undefined);
      dispatch(popupGone());
    }, CLOSE_POPUP_ANIMATION_TIME);
    return () => clearTimeout(timer);
  }, [isClosing, dispatch]);

  /** The popup that a press is closing already; the back key must not take its `onClose` away. */
  const fading = useRef(0);
  useBackPress(() => {
    if (fading.current !== count) dispatch(closePopup());
    return true;
  }, content !== undefined);

  if (!shown) return null;
  return (
    <CenteredModal
      key={count}
      {...look}
      triggerCloseAnimation={isClosing}
      onFadeStart={() => {
        fading.current = count;
      }}
      onClose={() => {
        onClose?.();
        dispatch(closePopup());
      }}
    >
      {shown}
    </CenteredModal>
  );
}
