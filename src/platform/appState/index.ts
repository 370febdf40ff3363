/*
 * Reduces the system's app states to three names, for reading and for subscribers.
 */
import { AppState as NativeAppState } from "react-native";
import type { AppState, AppStateName } from "./types";

/**
 * Any other state, such as "unknown", counts as active.
 */
function named(state: string): AppStateName {
  return state === "background" || state === "inactive" ? state : "active";
}

function subscribe(listener: (state: AppStateName) => void): () => void {
  const subscription = NativeAppState.addEventListener("change", (state) => listener(named(state)));
  return () => subscription.remove();
}

export const appState = {
  current: () => named(NativeAppState.currentState),
  subscribe,
  // Runs for "inactive" and again for "background", so the listener must bear being called twice
  // in one departure.
  onHidden: (listener) =>
    subscribe((state) => {
      if (state !== "active") listener();
    }),
} satisfies AppState;
