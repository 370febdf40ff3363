import { useSyncExternalStore, type ReactNode } from "react";
import type { Persistor } from "./persistor";

interface GateProps {
  persistor: Persistor;
  children: ReactNode;
}

/** Draws nothing until the saved state is in the store; meanwhile the splash screen stays in front. */
export function PersistenceGate({ persistor, children }: GateProps) {
  return useSyncExternalStore(persistor.subscribe, persistor.isRestored, persistor.isRestored)
    ? children
    : null;
}

/** The same for the phrases in the user's language, so that no screen shows up without its words. */
export function PhrasesGate({ persistor, children }: GateProps) {
  const { subscribe, arePhrasesRestored } = persistor;
  return useSyncExternalStore(subscribe, arePhrasesRestored, arePhrasesRestored) ? children : null;
}
