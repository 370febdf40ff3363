// @vitest-environment jsdom
import { expect, it } from "vitest";
import { canManageCurrentClinicUsers } from "#/organization/canManageCurrentClinicUsers";
import type {
  Clinic,
  ManagedUser,
  Organization,
  OrganizationSettingName,
  UserInfo,
} from "#/services/records";
import {
  describeManagedUser,
  getUserManagementAction,
  getUsersWithAccessToClinic,
  sortManagedUsers,
} from "./managedUsers";
import { getRegistrationAddress } from "./userManagementCalls";

it.each<{
  role?: Organization["role"];
  clinicRole?: Clinic["role"];
  settings?: Partial<Record<OrganizationSettingName, string>>;
  isClinicAccount?: boolean;
  clinicOf?: number;
  may: boolean;
}>([
  { role: "Owner", may: true },
  { role: "Owner", settings: { DisableInAppUserManagement: "TRUE" }, may: false },
  { role: "Owner", settings: { DisableInAppUserManagement: "False" }, may: true },
  { role: "Admin", settings: { AllowAccountAdminsToManageUsers: "false" }, may: true },
  { role: "AppUser", clinicRole: "Admin", may: true },
  {
    clinicRole: "Admin",
    settings: { AllowAccountAdminsToManageUsers: "FALSE" },
    may: false,
  },
  { clinicRole: "Admin", settings: { AllowAccountAdminsToManageUsers: "no" }, may: true },
  { role: "ConnectedThroughClinic", may: false },
  { role: "Owner", isClinicAccount: true, may: false },
  { role: "Owner", clinicOf: 4, may: false },
])("lets manage users: $may for $role, $clinicRole, $settings", (given) => {
  const settings = Object.entries(given.settings ?? {}).map(([name, value]) => ({ name, value }));
  const organization = { id: 1, role: given.role ?? "AppUser", settings } as Organization;
  const clinic = {
    id: 21,
    organizationId: given.clinicOf ?? 1,
    role: given.clinicRole ?? "AppUser",
  } as Clinic;
  const user = { id: "u1", isClinicAccount: given.isClinicAccount ?? false } as UserInfo;
  expect(canManageCurrentClinicUsers(organization, clinic, user)).toBe(given.may);
});

const inClinic = (more: Partial<ManagedUser>, connection: object = {}): ManagedUser => ({
  email: "x@clinic.example",
  clinicConnections: [
    { clinicId: 22, role: "Admin" },
    { clinicId: 21, role: "AppUser", ...connection },
  ],
  ...more,
});
const ofOrganization = {
  organizationConnection: { organizationId: 1, role: "Owner" },
} as const satisfies Partial<ManagedUser>;

it.each([
  { user: inClinic({ id: "u2" }), action: { type: "removeUser", userId: "u2" } },
  { user: inClinic({ id: "me" }), action: undefined },
  { user: inClinic({}), action: undefined },
  { user: inClinic({ id: "u2" }, { role: "Admin" }), action: undefined },
  { user: inClinic({ id: "u2", ...ofOrganization }), action: undefined },
  {
    user: inClinic({ isInvite: true }, { invitationId: "i1" }),
    action: { type: "cancelInvitation", invitationId: "i1" },
  },
  { user: inClinic({ id: "u2", isInvite: true }), action: undefined },
])("offers $action", ({ user, action }) => {
  expect(getUserManagementAction(user, 21, "me")).toEqual(action);
});

it("lists the users with access to the clinic, invitations first and then by name", () => {
  const named = (name: string, email = "", isInvite = false) => inClinic({ name, email, isInvite });
  const elsewhere = { email: "e", clinicConnections: [{ clinicId: 22, role: "AppUser" as const }] };
  const owner = { email: "o@x", name: "Änne", ...ofOrganization };
  const users = [named("bob"), elsewhere, named("  ", "al@x"), named("Zoe", "", true), owner];
  const shown = sortManagedUsers(getUsersWithAccessToClinic(users, 1, 21));
  expect(shown.map(({ name, email }) => name?.trim() || email)).toEqual([
    "Zoe",
    "al@x",
    "Änne",
    "bob",
  ]);
});

it.each([
  [inClinic({}, { invitationStatus: "Expired" }), "active", "userManagement_appUser"],
  [
    inClinic({ isInvite: true }, { invitationStatus: "Expired" }),
    "expired",
    "userManagement_appUser",
  ],
  [
    inClinic({ isInvite: true }, { invitationStatus: "expired" }),
    "pending",
    "userManagement_appUser",
  ],
  [inClinic({ isInvite: true }, { role: "Admin" }), "pending", "userManagement_admin"],
  [inClinic(ofOrganization), "active", "userManagement_owner"],
])("describes %j as %s, %s", (user, status, roleKey) => {
  expect(describeManagedUser(user, 21)).toMatchObject({ status, roleKey });
});

it("leads invited people to the portal's registration", () => {
  expect(getRegistrationAddress("https://portal.example//")).toBe(
    "https://portal.example/register",
  );
});
