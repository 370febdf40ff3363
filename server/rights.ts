/*
 * Decides what a user may do, from the places listed on the user record and the current state. The
 * two role lookups are the base: without a place in an organization or clinic a user has no role
 * there, and the permission checks build on that. Nothing is stored here, so a changed role or
 * setting counts from the next call.
 */
import type { Clinic, Organization, OrganizationSettingName } from "../src/services/records";
import type { ClinicRecord, OrganizationRecord } from "./content/organizations";
import type { UserRecord } from "./content/users";
import type { State } from "./state";

export function organizationRole(
  state: State,
  user: UserRecord,
  organizationId: number,
): Organization["role"] | undefined {
  const place = user.organizations.find((entry) => entry.organizationId === organizationId);
  // The role in the state wins over the one on the user's place, which is the fallback if the
  // state has no such organization or no role for it.
  return (
    place && (state.organizations.find((entry) => entry.id === organizationId)?.role ?? place.role)
  );
}

export function clinicRole(
  state: State,
  user: UserRecord,
  clinicId: number,
): Clinic["role"] | undefined {
  const place = user.clinics.find((entry) => entry.clinicId === clinicId);
  return place && (state.clinics.find((entry) => entry.id === clinicId)?.role ?? place.role);
}

export function mayEditClinic(state: State, user: UserRecord, clinic: ClinicRecord): boolean {
  return !user.isClinicAccount && clinicRole(state, user, clinic.id) === "Admin";
}

/** For the whole organization, being the administrator of any of its clinics is enough. */
export function mayManageUsers(
  state: State,
  user: UserRecord,
  organization: OrganizationRecord,
  clinic?: ClinicRecord,
): boolean {
  const setting = (name: OrganizationSettingName) =>
    organization.settings.find((entry) => entry.name === name)?.value?.toLowerCase();
  // Checked before the roles, so this setting stops owners too. A missing setting gives undefined,
  // which is neither "true" nor "false", so both settings act only when written out.
  if (user.isClinicAccount || setting("DisableInAppUserManagement") === "true") return false;
  if (["Owner", "Admin"].includes(organizationRole(state, user, organization.id) ?? ""))
    return true;
  if (setting("AllowAccountAdminsToManageUsers") === "false") return false;
  // Without a clinic, all clinics of the organization count. If it has none, the answer is false.
  const concerned = clinic
    ? [clinic]
    : state.clinics.filter((entry) => entry.organizationId === organization.id);
  return concerned.some((entry) => clinicRole(state, user, entry.id) === "Admin");
}

export function mayTranslate(
  state: State,
  user: UserRecord,
  organizationId: string | undefined,
): boolean {
  // These roles need no organization, so they count even if organizationId is undefined.
  if (user.roles.includes("GlobalAdmin") || user.roles.includes("LiveTranslator")) return true;
  const organization = state.organizations.find((entry) => String(entry.id) === organizationId);
  return (
    organization !== undefined &&
    organizationRole(state, user, organization.id) !== undefined &&
    (organization.permissions ?? []).includes("AccessLiveTranslate")
  );
}
