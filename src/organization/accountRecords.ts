import type {
  Clinic,
  CustomInterpreterServiceType,
  InterpreterService,
  ManagedUser,
  Organization,
  UserInfo,
} from "#/services/records";
import { isId, type ReadRecord } from "#/services/answerReaders";

// Checks users, organizations and clinics as they come from the backend.

const isText = (value: unknown): value is string => typeof value === "string" && value !== "";

export const readUserInfo: ReadRecord<UserInfo> = (record) =>
  isText(record.id) ? (record as UserInfo) : undefined;

/** The name may be missing. `OrganizationInfoComplement` then asks for it. */
export const readOrganization: ReadRecord<Organization> = (record) =>
  isId(record.id) && isText(record.type)
    ? ({ ...record, settings: record.settings ?? [] } as Organization)
    : undefined;

/** The name may be empty. */
export const readClinic: ReadRecord<Clinic> = (record) =>
  isId(record.id) && isId(record.organizationId) && typeof record.username === "string"
    ? (record as Clinic)
    : undefined;

/** Leaves out contact details without a phone number. */
export const readInterpreterService: ReadRecord<InterpreterService> = (record) =>
  isId(record.id) && isText(record.type)
    ? ({
        ...record,
        name: record.name ?? "",
        contactDetails: (record.contactDetails ?? []).filter((way) => isText(way?.phoneNumber)),
      } as InterpreterService)
    : undefined;

export const readCustomInterpreterServiceType: ReadRecord<CustomInterpreterServiceType> = (
  record,
) =>
  isId(record.id) && isText(record.title) ? (record as CustomInterpreterServiceType) : undefined;

export const readManagedUser: ReadRecord<ManagedUser> = (record) =>
  isText(record.email)
    ? ({
        ...record,
        clinicConnections: record.clinicConnections?.filter(Boolean),
      } as ManagedUser)
    : undefined;
