/*
 * Defines the sample accounts with their memberships, and the invitations to clinics. Helpers fill
 * in the usual values, so each entry shows mainly what sets that account apart. Memberships refer
 * to the ids of organizations and clinics, and invitations reach an existing account only through
 * an equal email address.
 */
import type { AccountRole, Clinic, Organization, UserInfo } from "../../src/services/records";

/** Tests can set `name`, `hasPassword` and `hasPendingInvite`, which otherwise follow from other data. */
export interface UserRecord
  extends
    Omit<UserInfo, "hasPassword" | "hasPendingInvite">,
    Partial<Pick<UserInfo, "hasPassword" | "hasPendingInvite">> {
  password?: string;
  roles: AccountRole[];
  /**
   * Can be null as well as absent; u6 has null.
   */
  featureFlags?: Record<string, boolean> | null;
  settings: Record<string, string>;
  isDeactivated: boolean;
  /**
   * The role belongs to the membership, so one user can have different roles: u1 is "AppUser" in
   * organization 1 and "Owner" in 2.
   */
  organizations: { organizationId: number; role: Organization["role"] }[];
  clinics: { clinicId: number; role: Clinic["role"] }[];
}

/**
 * Names a clinic but no organization, which follows from the clinic's record.
 */
export interface Invitation {
  id: string;
  email: string;
  name?: string;
  clinicId: number;
  status: "Pending" | "Expired";
}

/**
 * Copied for each user, so a change to one user's flags doesn't reach the others.
 */
export const usualFeatureFlags = {
  feature_session_logging: true,
  feature_hands_free: true,
  feature_search_api_v2: true,
};

type Places = Pick<UserRecord, "organizations" | "clinics">;

/** Takes organizations and clinics as pairs of id and role. */
function places(
  organizations: [number, Organization["role"]][],
  clinics: [number, Clinic["role"]][] = [],
): Places {
  // Turns each pair into a named record: [1, "Owner"] becomes organizationId 1 with the role
  // "Owner".
  return {
    organizations: organizations.map(([organizationId, role]) => ({ organizationId, role })),
    clinics: clinics.map(([clinicId, role]) => ({ clinicId, role })),
  };
}

/**
 * For the personal accounts below, the organization's id is 100 plus the user's number, as with u9
 * and 109. Those ids aren't in the organizations list.
 */
const owner = (organizationId: number) => places([[organizationId, "Owner"]]);

function user(
  id: string,
  username: string,
  fullName: string,
  at: Places,
  more: Partial<UserRecord> = {},
): UserRecord {
  // Only the first two words count. "Cleo" gives no last name, and an empty name gives neither
  // field.
  const [firstname, lastname] = fullName.split(" ");
  // A username becomes the email only if it contains "@", so "walter" has none. The spread of more
  // comes last and can also remove a default: u20 passes undefined to have no password.
  return {
    id,
    username,
    ...(username.includes("@") && { email: username }),
    ...(firstname && { firstname }),
    ...(lastname && { lastname }),
    password: "test1234",
    roles: ["AppUser"],
    featureFlags: { ...usualFeatureFlags },
    settings: {},
    isClinicAccount: false,
    isEmailConfirmed: true,
    isAccountSetupCompleted: true,
    isConsentingToEmailMarketing: true,
    isHealthcareProfessional: true,
    isDeactivated: false,
    ...at,
    ...more,
  };
}

/**
 * The explicit undefined is needed: without that key, the default true from user() would remain.
 */
const newcomer = { isAccountSetupCompleted: false, isHealthcareProfessional: undefined };

/**
 * Whoever belongs to a clinic is also listed in that clinic's organization. For u7, clinic 24 goes
 * with organization 4 as "ConnectedThroughClinic". Keep both lists in step when adding a
 * membership.
 */
export const users: UserRecord[] = [
  user(
    "u1",
    "anna@clinic.example",
    "Anna Berg",
    places(
      [
        [1, "AppUser"],
        [2, "Owner"],
        [3, "AppUser"],
      ],
      [
        [21, "Admin"],
        [22, "AppUser"],
        [23, "AppUser"],
      ],
    ),
    { featureFlags: { ...usualFeatureFlags, feature_linguistic_pipeline_lab: true } },
  ),
  user(
    "u2",
    "bo@clinic.example",
    "Bo Lind",
    places([[1, "ConnectedThroughClinic"]], [[21, "AppUser"]]),
  ),
  user("u3", "cleo@clinic.example", "Cleo", places([[1, "Owner"]], [[21, "Admin"]])),
  user("u4", "max@east.example", "Max Full", places([[4, "Admin"]], [[24, "Admin"]])),
  user("u5", "lea@west.example", "Lea Lang", places([[5, "AppUser"]], [[25, "AppUser"]]), {
    roles: ["AppUser", "LiveTranslator"],
  }),
  user("u6", "tom@west.example", "Tom Team", places([[5, "AppUser"]], [[25, "AppUser"]]), {
    featureFlags: null,
  }),
  user(
    "u7",
    "uma@lmr.example",
    "Uma Rist",
    places(
      [
        [6, "AppUser"],
        [4, "ConnectedThroughClinic"],
      ],
      [
        [26, "AppUser"],
        [24, "AppUser"],
      ],
    ),
    { roles: ["AppUser", "UserAdmin"] },
  ),
  user("u8", "gil@lmr.example", "Gil Roth", places([[6, "Admin"]], [[26, "Admin"]]), {
    roles: ["GlobalAdmin", "PortalAdmin", "CmsAdmin"],
  }),
  user("u9", "pat@mail.example", "", owner(109), { isConsentingToEmailMarketing: false }),
  user("u10", "nils@mail.example", "Nils New", owner(110), {
    ...newcomer,
    isConsentingToEmailMarketing: false,
  }),
  user("u11", "nora@mail.example", "Nora Next", owner(111), newcomer),
  user("u12", "olga@mail.example", "Olga Orth", owner(112)),
  user("u13", "otto@mail.example", "", owner(113)),
  user("u14", "walter", "Walter Falk", owner(114)),
  user("u15", "ulf@mail.example", "Ulf Unger", owner(115), { isEmailConfirmed: false }),
  user("u16", "dora@mail.example", "Dora Dahl", owner(116), { isDeactivated: true }),
  user("u17", "ivy@mail.example", "Ivy Invited", owner(117)),
  user("u18", "ike@mail.example", "Ike Invited", owner(118), { isEmailConfirmed: false }),
  user("u19", "North Ward", "", places([[1, "ConnectedThroughClinic"]], [[21, "AppUser"]]), {
    isClinicAccount: true,
  }),
  user("u20", "sam@forced.example", "Sam Single", owner(120), { password: undefined }),
];

/** Personal organizations that aren't named like their owner. */
export const organizationNames: Record<number, string | undefined> = {
  109: "Practice",
  112: undefined,
  113: undefined,
};

/**
 * The last two addresses belong to u17 and u18, who aren't members of clinic 24. The first two
 * belong to no sample user.
 */
export const invitations: Invitation[] = [
  { id: "i1", email: "zoe@clinic.example", clinicId: 21, status: "Pending" },
  { id: "i2", email: "ann@clinic.example", name: "Ann", clinicId: 21, status: "Expired" },
  { id: "i3", email: "ivy@mail.example", clinicId: 24, status: "Pending" },
  { id: "i4", email: "ike@mail.example", clinicId: 24, status: "Pending" },
];
