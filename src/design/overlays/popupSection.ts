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

export interface PopupState extends PopupOptions {
  padding: boolean;
  /** Tells one popup from the next. */
  count: number;
  /** The last popup is still fading out; its texts stay until it is gone. */
  isClosing: boolean;
  /** Popups asked for while another one was open. */
  waiting: PopupOptions[];
}

export const openPopup = createAction<PopupOptions>("popup/openPopup");
export const closePopup = createAction("popup/closePopup");
/** The popup that closed is out of sight: the next one may come. */
export const popupGone = createAction("popup/popupGone");

const initialState: PopupState = { padding: true, count: 0, isClosing: false, waiting: [] };

function show(options: PopupOptions, count: number, waiting: PopupOptions[]): PopupState {
  return { ...options, padding: options.padding ?? true, count, isClosing: false, waiting };
}

/** Written by hand because a slice would freeze the views that are kept here. Never saved. */
export function popupReducer(state: PopupState = initialState, action: UnknownAction): PopupState {
  const { count, waiting } = state;
  if (openPopup.match(action)) {
    const isFree = !state.content && !state.isClosing;
    if (isFree) return show(action.payload, count + 1, waiting);
    return action.payload.content ? { ...state, waiting: [...waiting, action.payload] } : state;
  }
  if (closePopup.match(action)) {
    if (!state.content) return state;
    return { ...state, content: undefined, onClose: undefined, isClosing: true };
  }
  if (signOut.match(action)) {
    // Its questions were meant for the user who has left.
    const isClosing = state.isClosing || Boolean(state.content);
    return { ...initialState, count, isClosing };
  }
  if (popupGone.match(action) && state.isClosing) {
    const [next, ...others] = waiting;
    return next ? show(next, count + 1, others) : { ...state, isClosing: false };
  }
  return state;
}

declare module "#/state/RootState" {
  interface RootState {
    popup: ReturnType<typeof popupReducer>;
  }
}
