import type { Clinic, Organization, OrganizationSettingName, UserInfo } from "#/services/records";
import { getOrganizationSetting } from "./useOrganizationSettings";

/** Whether the user may invite, change and remove users of the clinic at hand. */
export function canManageCurrentClinicUsers(
  organization: Organization | null | undefined,
  clinic: Clinic | null | undefined,
  user: UserInfo | null | undefined,
): boolean {
  if (!organization || !clinic || !user || user.isClinicAccount) return false;
  if (clinic.organizationId !== organization.id) return false;
  const setting = (wanted: OrganizationSettingName) =>
    getOrganizationSetting(organization, wanted)?.toLowerCase();
  if (setting("DisableInAppUserManagement") === "true") return false;
  if (organization.role === "Owner" || organization.role === "Admin") return true;
  return clinic.role === "Admin" && setting("AllowAccountAdminsToManageUsers") !== "false";
}
