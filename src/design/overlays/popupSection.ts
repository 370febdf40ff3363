import { createAction, type UnknownAction } from "@reduxjs/toolkit";
import type { ReactElement } from "react";
import { signOut } from "#/state/signOut";

export interface PopupOptions {
  content?: ReactElement;
  /** Off for contents that reach the edges of the box. */
  padding?: boolean;
  closeButton?: boolean;
  acceptButton?: boolean;
  /** Called when the popup has closed by a press beside it or by one of its buttons. */
  onClose?: () => void;
  onAccept?: () => void;
  onCancel?: () => void;
  title?: string;
  acceptButtonText?: string;
  acceptButtonTextColor?: string;
}

export type PopupState = PopupOptions & { padding: boolean };

/** Shows a popup, in place of the one that is open. */
export const openPopup = createAction<PopupOptions>("popup/openPopup");
export const closePopup = createAction("popup/closePopup");

const closed: PopupState = { padding: true };

/** Written by hand because a slice would freeze the views that are kept here. Never saved. */
export function popupReducer(state = closed, action: UnknownAction): PopupState {
  if (openPopup.match(action)) {
    const { padding = true } = action.payload;
    return { ...action.payload, padding };
  }
  // Title and buttons stay while the popup fades out.
  if (closePopup.match(action)) return { ...state, content: undefined, onClose: undefined };
  return signOut.match(action) ? closed : state;
}

declare module "#/state/RootState" {
  interface RootState {
    popup: ReturnType<typeof popupReducer>;
  }
}
