import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import {
  fetchCustomInterpreterServiceTypes,
  fetchInterpreterServices,
  selectCustomInterpreterServiceTypes,
  selectInterpreterServices,
} from "#/organization/accountSection";
import type { CustomInterpreterServiceType, InterpreterService } from "#/services/records";
import { hasServicesToShow } from "./interpreterServiceRules";

const noServices: InterpreterService[] = [];
const noTypes: CustomInterpreterServiceType[] = [];

const getInterpreterServices = (organizationId: number): void => {
  getStore().dispatch(fetchInterpreterServices(organizationId));
};
const getCustomInterpreterServiceTypes = (organizationId: number): void => {
  getStore().dispatch(fetchCustomInterpreterServiceTypes(organizationId));
};

/** The interpreters that the organization's staff can call on, and the ways to fetch them. */
export function useInterpreterServices() {
  const interpreterServices = useAppSelector(selectInterpreterServices) ?? noServices;
  const customInterpreterServiceTypes =
    useAppSelector(selectCustomInterpreterServiceTypes) ?? noTypes;
  return {
    interpreterServices,
    customInterpreterServiceTypes,
    showTab: hasServicesToShow(interpreterServices, customInterpreterServiceTypes),
    getInterpreterServices,
    getCustomInterpreterServiceTypes,
  };
}
