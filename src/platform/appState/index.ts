import { AppState as NativeAppState } from "react-native";
import type { AppState, AppStateName } from "./types";

function named(state: string): AppStateName {
  return state === "background" || state === "inactive" ? state : "active";
}

export const appState = {
  current: () => named(NativeAppState.currentState),
  subscribe: (listener) => {
    const subscription = NativeAppState.addEventListener("change", (state) =>
      listener(named(state)),
    );
    return () => subscription.remove();
  },
  onHidden: (listener) => {
    const subscription = NativeAppState.addEventListener("change", (state) => {
      if (named(state) !== "active") listener();
    });
    return () => subscription.remove();
  },
} satisfies AppState;
