/*
 * Holds the sample organizations, their clinics, interpreter services, custom service types and
 * single sign-on domains. The records are linked by id: clinics and services name their
 * organization, and a custom service names its type. The users' memberships and the invitations
 * refer to the same ids, so renumbering a record here means changing those too.
 */
import type {
  Clinic,
  CustomInterpreterServiceType,
  InterpreterService,
  Organization,
  OrganizationSettingName,
} from "../../src/services/records";

/** `role` belongs to a user; set here, it counts for all members. */
export type OrganizationRecord = Omit<Organization, "id" | "role"> &
  Partial<Pick<Organization, "role">> & { id: number };
/**
 * The organization is required here, since each sample clinic belongs to exactly one.
 */
export type ClinicRecord = Omit<Clinic, "id" | "organizationId" | "role"> &
  Partial<Pick<Clinic, "role">> & { id: number; organizationId: number };
/** A service without a custom type may have null here. */
export type ServiceRecord = Omit<InterpreterService, "customTypeId"> & {
  /**
   * The samples cover three forms: an id for s1, null for s2 and no field at all for s3.
   */
  customTypeId?: string | null;
};

function team(
  id: number,
  name: string,
  settings: Partial<Record<OrganizationSettingName, string>> = {},
  more: Partial<OrganizationRecord> = {},
): OrganizationRecord {
  // The spread of more comes last, so its fields replace the defaults completely. An empty
  // permissions list removes "AccessLiveTranslate" instead of adding to it.
  return {
    id,
    name,
    type: "Team",
    settings: Object.entries(settings).map(([key, value]) => ({
      name: key as OrganizationSettingName,
      value,
    })),
    permissions: ["AccessLiveTranslate"],
    isDeactivated: false,
    isManagedManually: false,
    ...more,
  };
}

/**
 * Organization 2 is personal but made by team(), so it keeps the "AccessLiveTranslate" permission,
 * which personalOrganization doesn't give.
 */
export const organizations: OrganizationRecord[] = [
  team(1, "Northside"),
  team(2, "Anna Berg", {}, { type: "Personal" }),
  team(3, "Closed", {}, { isDeactivated: true, permissions: [] }),
  team(4, "Eastside", {
    SelectedPackageKeys: "kids,md-free",
    LiveTranslateAccuracyThreshold: "96",
    BlockLiveTranslatePhrases: "true",
    HandsFreeModeEnabled: "false",
    DisableSessionLogging: "true",
    AllowAccountAdminsToManageUsers: "false",
  }),
  team(
    5,
    "Westside",
    {
      SelectedPackageKeys: "",
      HideOptInFeatures: "true",
      DisableSessionLogging: "true",
      DisableInAppUserManagement: "true",
    },
    { permissions: [] },
  ),
  team(6, "Central", {}, { isManagedManually: true }),
];

/**
 * Makes the organization of a single owner, with no settings and no permissions.
 */
export function personalOrganization(id: number, name: string | undefined): OrganizationRecord {
  // An undefined or empty name leaves the field out, so the record then has no name key.
  return {
    id,
    ...(name && { name }),
    type: "Personal",
    settings: [],
    permissions: [],
    isDeactivated: false,
    isManagedManually: false,
  };
}

/**
 * The role is left out because it depends on the user; memberships in the user records carry it.
 */
const clinic = (
  id: number,
  username: string,
  organizationId: number,
  isDeactivated = false,
): ClinicRecord => ({
  id,
  username,
  organizationId,
  isDeactivated,
});

/**
 * The two kinds of deactivation are separate: clinic 23 is deactivated within active organization
 * 1, while clinic 27 is active within deactivated organization 3.
 */
export const clinics: ClinicRecord[] = [
  clinic(21, "North Ward", 1),
  clinic(22, "South Ward", 1),
  clinic(23, "Old Ward", 1, true),
  clinic(24, "East Ward", 4),
  clinic(25, "West Ward", 5),
  clinic(26, "Central Ward", 6),
  clinic(27, "Closed Ward", 3),
];

/**
 * The addresses start with the placeholder {origin} because the server's own address isn't fixed
 * in the data.
 */
export const interpreterServices: ServiceRecord[] = [
  {
    id: "s1",
    organizationId: 1,
    type: "Custom",
    customTypeId: "t1",
    name: "Sign now",
    description: "A sign language interpreter joins by phone within minutes.",
    contactDetails: [{ phoneNumber: "+1 202 555 0101" }],
  },
  {
    id: "s2",
    organizationId: 1,
    type: "Planned",
    customTypeId: null,
    name: "Planned visits",
    description: "Book an interpreter for an appointment, at least two days ahead.",
    websiteUri: "{origin}/pages/faq",
    moreInfoUri: "{origin}/pages/faq",
    contactDetails: [
      { phoneNumber: "+1 202 555 0102", contactHours: "Monday to Friday, 8 am to 5 pm" },
      { phoneNumber: "+1 202 555 0103", contactHours: "Saturday, 9 am to noon" },
    ],
  },
  {
    id: "s3",
    organizationId: 1,
    type: "Planned",
    name: "Phone interpreters",
    description: "Interpreters by phone in 40 languages.",
    contactDetails: [{ phoneNumber: "+1 202 555 0104" }],
  },
  {
    id: "s4",
    organizationId: 4,
    type: "Urgent",
    name: "Urgent interpreters",
    description: "An interpreter calls back within 30 minutes.",
    contactDetails: [{ phoneNumber: "+1 202 555 0105" }],
  },
  {
    id: "s5",
    organizationId: 4,
    type: "Emergency",
    name: "Emergency interpreters",
    description: "An interpreter at once, day and night.",
    contactDetails: [{ phoneNumber: "+1 202 555 0106" }],
  },
];

/**
 * The id is what a service's customTypeId points to: s1 uses "t1". Both types belong to
 * organization 1, like that service.
 */
export const customServiceTypes: CustomInterpreterServiceType[] = [
  {
    id: "t1",
    organizationId: 1,
    title: "Sign language",
    description: "For patients who are deaf or hard of hearing.",
    icon: "Custom",
  },
  {
    id: "t2",
    organizationId: 1,
    title: "Written translation",
    description: "Letters, reports and leaflets.",
    icon: "Planned",
  },
];

/**
 * Describes how one email domain is tied to a single sign-on provider.
 */
export interface SsoDomain {
  domain: string;
  organizationName: string;
  providerKey: string;
  /**
   * The samples have both cases. User u20 has an address in the forced domain and no password.
   */
  isForced: boolean;
  clientId: string;
}

export const ssoDomains: SsoDomain[] = [
  {
    domain: "forced.example",
    organizationName: "Forced Hospital",
    providerKey: "forced",
    isForced: true,
    clientId: "local-app",
  },
  {
    domain: "optional.example",
    organizationName: "Optional Hospital",
    providerKey: "optional",
    isForced: false,
    clientId: "local-app",
  },
  {
    domain: "broken.example",
    organizationName: "Broken Hospital",
    providerKey: "broken",
    isForced: false,
    clientId: "",
  },
];
