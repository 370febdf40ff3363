import { type ReactNode, useEffect } from "react";
import { runBesideStartup } from "#/state/startupCompletion";
import { useAppSelector } from "#/state/storeAccess";
import { selectCurrentOrganization } from "./accountSection";
import { useInterpreterServices } from "./interpreters/useInterpreterServices";

/** Fetches the current organization's interpreters during the start, without delaying it. */
export function InterpreterServicesInitialLoader({ children }: { children: ReactNode }) {
  const organizationId = useAppSelector((state) => selectCurrentOrganization(state)?.id);
  const { getInterpreterServices, getCustomInterpreterServiceTypes } = useInterpreterServices();

  useEffect(() => {
    if (organizationId === undefined) return;
    return runBesideStartup(() => {
      getInterpreterServices(organizationId);
      getCustomInterpreterServiceTypes(organizationId);
    });
  }, [organizationId, getInterpreterServices, getCustomInterpreterServiceTypes]);

  return children;
}
