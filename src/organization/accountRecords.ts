import type {
  Clinic,
  CustomInterpreterServiceType,
  InterpreterService,
  ManagedUser,
  Organization,
  UserInfo,
} from "#/services/records";
import { isId, type ReadRecord } from "#/services/answerReaders";

// As with content: what the backend says about people and places is checked here, once.

const isText = (value: unknown): value is string => typeof value === "string" && value !== "";

export const readUserInfo: ReadRecord<UserInfo> = (record) =>
  isText(record.id) ? (record as UserInfo) : undefined;

/** One without a name is fine: its owner is asked for it. */
export const readOrganization: ReadRecord<Organization> = (record) =>
  isId(record.id) && isText(record.type)
    ? ({ ...record, settings: record.settings ?? [] } as Organization)
    : undefined;

/** An empty name is one: the clinic stays usable. */
export const readClinic: ReadRecord<Clinic> = (record) =>
  isId(record.id) && isId(record.organizationId) && typeof record.username === "string"
    ? (record as Clinic)
    : undefined;

/** A number to call is worth showing, whatever else is missing. */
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
