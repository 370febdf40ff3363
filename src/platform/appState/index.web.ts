import type { AppState, AppStateName } from "./types";

function current(): AppStateName {
  return document.visibilityState === "hidden" ? "background" : "active";
}

export const appState = {
  current,
  subscribe: (listener) => {
    const tell = () => listener(current());
    document.addEventListener("visibilitychange", tell);
    // A window that lies beside another one is never hidden, so returning to it only shows as focus.
    window.addEventListener("focus", tell);
    return () => {
      document.removeEventListener("visibilitychange", tell);
      window.removeEventListener("focus", tell);
    };
  },
  onHidden: (listener) => {
    const whenHidden = () => {
      if (current() === "background") listener();
    };
    document.addEventListener("visibilitychange", whenHidden);
    // Some browsers leave for another page without hiding the tab first.
    window.addEventListener("pagehide", listener);
    return () => {
      document.removeEventListener("visibilitychange", whenHidden);
      window.removeEventListener("pagehide", listener);
    };
  },
} satisfies AppState;
