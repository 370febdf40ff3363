import { useSyncExternalStore, type ReactNode } from "react";
import { SavedPhrasesContext } from "#/state/savedPhrases";
import type { Persistor } from "./persistor";

interface GateProps {
  persistor: Persistor;
  children: ReactNode;
}

/** Draws nothing until the saved state is in the store; meanwhile the splash screen stays in front. */
export function PersistenceGate({ persistor, children }: GateProps) {
  const { subscribe, isRestored, arePhrasesRestored } = persistor;
  const isOpen = useSyncExternalStore(subscribe, isRestored, isRestored);
  const arePhrasesRead = useSyncExternalStore(subscribe, arePhrasesRestored, arePhrasesRestored);
  return isOpen ? (
    <SavedPhrasesContext value={arePhrasesRead}>{children}</SavedPhrasesContext>
  ) : null;
}
