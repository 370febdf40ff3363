import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import {
  fetchCustomInterpreterServiceTypes,
  fetchInterpreterServices,
  selectCurrentOrganization,
  selectCustomInterpreterServiceTypes,
  selectInterpreterServices,
} from "#/organization/accountSection";
import { hasServicesToShow } from "./interpreterServiceRules";
import type { Id } from "#/services/records";

const getInterpreterServices = (organizationId: Id): void => {
  getStore().dispatch(fetchInterpreterServices(organizationId));
};
const getCustomInterpreterServiceTypes = (organizationId: Id): void => {
  getStore().dispatch(fetchCustomInterpreterServiceTypes(organizationId));
};

/** The interpreters of the current organization, and functions that fetch them. */
export function useInterpreterServices() {
  const organizationId = useAppSelector((state) => selectCurrentOrganization(state)?.id);
  // Until the new organization's services arrive, the store still holds those of the former one.
  const isOwn = (entry: { organizationId: Id }) => entry.organizationId === organizationId;
  const interpreterServices = useAppSelector(selectInterpreterServices).filter(isOwn);
  const customInterpreterServiceTypes = useAppSelector(selectCustomInterpreterServiceTypes).filter(
    isOwn,
  );
  return {
    interpreterServices,
    customInterpreterServiceTypes,
    showTab: hasServicesToShow(interpreterServices, customInterpreterServiceTypes),
    getInterpreterServices,
    getCustomInterpreterServiceTypes,
  };
}
