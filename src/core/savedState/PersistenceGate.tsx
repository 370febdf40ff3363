import { useSyncExternalStore, type ReactNode } from "react";
import type { Persistor } from "./persistor";

/** Draws nothing until the saved state is in the store; meanwhile the splash screen stays in front. */
export function PersistenceGate({
  persistor,
  children,
}: {
  persistor: Persistor;
  children: ReactNode;
}) {
  return useSyncExternalStore(persistor.subscribe, persistor.isRestored, persistor.isRestored)
    ? children
    : null;
}
