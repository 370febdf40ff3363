import { type ReactNode, useEffect } from "react";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { getStore } from "#/state/storeHandle";
import { useAppSelector } from "#/state/storeAccess";
import { selectCurrentOrganization } from "./accountSection";
import { useInterpreterServices } from "./interpreters/useInterpreterServices";

/** Fetches the current organization's interpreters beside the start. */
export function InterpreterServicesInitialLoader({ children }: { children: ReactNode }) {
  const organizationId = useAppSelector((state) => selectCurrentOrganization(state)?.id);
  const { getInterpreterServices, getCustomInterpreterServiceTypes } = useInterpreterServices();

  useEffect(() => {
    if (organizationId === undefined) return;
    const fetchAll = () => {
      getInterpreterServices(organizationId);
      getCustomInterpreterServiceTypes(organizationId);
    };
    // Read now: that the user has entered the app since is no reason to ask again.
    if (selectHasEnteredApp(getStore().getState()))
      return runAfterStartupCompletionInteractions(fetchAll);
    fetchAll();
  }, [organizationId, getInterpreterServices, getCustomInterpreterServiceTypes]);

  return children;
}
