import type { Clinic, Organization, UserInfo } from "#/services/records";

const isNameValid = (name: string | null | undefined): boolean => !!name?.trim();

/** Users without a team and a clinic are asked for their organization. */
export const shouldCollectProfileOrganization = (
  user: Pick<UserInfo, "isClinicAccount">,
  organizations: readonly Organization[],
  clinics: readonly Clinic[] | undefined,
): boolean =>
  !user.isClinicAccount &&
  organizations.every(({ type }) => type === "Personal") &&
  !clinics?.length;

export const isProfileComplete = (
  user: Pick<UserInfo, "firstname" | "lastname" | "organization">,
  needsOrganization: boolean,
): boolean =>
  isNameValid(user.firstname) &&
  isNameValid(user.lastname) &&
  (!needsOrganization || isNameValid(user.organization));
