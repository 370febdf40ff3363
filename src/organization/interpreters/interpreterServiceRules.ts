import type { CustomInterpreterServiceType, Id, InterpreterService } from "#/services/records";
import { sameId } from "#/services/sameId";

export const InterpreterServiceType = {
  Planned: "Planned",
  Urgent: "Urgent",
  Emergency: "Emergency",
  Custom: "Custom",
} as const satisfies { [Type in InterpreterService["type"]]: Type };
export type InterpreterServiceType = InterpreterService["type"];

export const InterpreterServiceIcon = InterpreterServiceType;
export type InterpreterServiceIcon = InterpreterServiceType;

type Services = readonly InterpreterService[];

/** The services of one type, for its screen. */
export const getServicesOfKind = (
  services: Services,
  serviceType: string,
  customTypeId?: Id,
): InterpreterService[] =>
  services.filter(
    (service) =>
      service.type === serviceType &&
      (!service.customTypeId || sameId(service.customTypeId, customTypeId)),
  );

/** The organization's custom types that have a service. */
export const getOfferedCustomTypes = (
  services: Services,
  customTypes: readonly CustomInterpreterServiceType[],
): CustomInterpreterServiceType[] =>
  customTypes.filter(({ id }) => services.some(({ customTypeId }) => customTypeId === id));

/** Whether any card can be shown. A custom service without a type belongs to no card. */
export const hasServicesToShow = (
  services: Services,
  customTypes: readonly CustomInterpreterServiceType[],
): boolean =>
  services.some(({ type, customTypeId }) =>
    customTypeId
      ? customTypes.some(({ id }) => id === customTypeId)
      : type !== InterpreterServiceType.Custom,
  );
