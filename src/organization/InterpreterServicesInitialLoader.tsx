import { type ReactNode, useEffect } from "react";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { useAppSelector } from "#/state/storeAccess";
import { selectCurrentOrganization } from "./accountSection";
import { useInterpreterServices } from "./interpreters/useInterpreterServices";

/** Fetches the current organization's interpreters beside the start. */
export function InterpreterServicesInitialLoader({ children }: { children: ReactNode }) {
  const organizationId = useAppSelector((state) => selectCurrentOrganization(state)?.id);
  const hasEnteredApp = useAppSelector(selectHasEnteredApp);
  const { getInterpreterServices, getCustomInterpreterServiceTypes } = useInterpreterServices();

  useEffect(() => {
    if (organizationId === undefined) return;
    const fetchAll = () => {
      getInterpreterServices(organizationId);
      getCustomInterpreterServiceTypes(organizationId);
    };
    if (hasEnteredApp) return runAfterStartupCompletionInteractions(fetchAll);
    fetchAll();
  }, [organizationId, hasEnteredApp, getInterpreterServices, getCustomInterpreterServiceTypes]);

  return children;
}
