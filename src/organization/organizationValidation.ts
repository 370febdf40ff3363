import type { Clinic, Organization } from "#/services/records";
import type { AppTextKey } from "#/texts/AppTextKey";

type OrganizationValidation = { valid: true } | { valid: false; invalidReasonKey: AppTextKey };

export const getClinicsOfOrganization = (
  clinics: readonly Clinic[],
  organization: Organization | null | undefined,
): Clinic[] => clinics.filter(({ organizationId }) => organizationId === organization?.id);

/** Whether the user can work in an organization, and the reason if not. */
export function getOrganizationValidation(
  organization: Organization,
  clinics: readonly Clinic[],
): OrganizationValidation {
  const isUsable =
    !organization.isDeactivated &&
    (organization.type === "Personal" || clinics.some(({ isDeactivated }) => !isDeactivated));
  return isUsable ? { valid: true } : { valid: false, invalidReasonKey: "accountDeactivatedError" };
}

/** The clinic to work in: the current one if it is active, else the only one. */
export function chooseClinic(clinics: readonly Clinic[], current: Clinic | null): Clinic | null {
  const chosen = current
    ? clinics.find(({ id }) => id === current.id)
    : clinics.length === 1
      ? clinics[0]
      : undefined;
  return chosen && !chosen.isDeactivated ? chosen : null;
}

interface Places {
  organizations: readonly Organization[];
  clinics: readonly Clinic[];
  current: Organization | null;
  currentClinic: Clinic | null;
}

interface PlacesCheck {
  /** The organization and clinic to store. Absent if they stay as they are. */
  chosen?: { organization: Organization | null; clinic: Clinic | null };
  /** Why the current organization was dropped. */
  reasonKey?: AppTextKey;
  validCount: number;
}

const nowhere = { organization: null, clinic: null };

/** Checks the current organization and clinic against new lists. */
export function checkPlaces({
  organizations,
  clinics,
  current,
  currentClinic,
}: Places): PlacesCheck {
  const clinicsOf = (organization: Organization) => getClinicsOfOrganization(clinics, organization);
  const validate = (organization: Organization) =>
    getOrganizationValidation(organization, clinicsOf(organization));
  const choose = (organization: Organization) => ({
    organization,
    clinic: chooseClinic(clinicsOf(organization), currentClinic),
  });

  const valid = organizations.filter((organization) => validate(organization).valid);
  const validCount = valid.length;
  if (!current)
    return validCount === 1 ? { chosen: choose(valid[0]!), validCount } : { validCount };

  // After losing an organization, the user chooses the next one, even if only one is left.
  const fresh = organizations.find(({ id }) => id === current.id);
  if (!fresh) return { chosen: nowhere, reasonKey: "accountNotFoundError", validCount };
  const validation = validate(fresh);
  return validation.valid
    ? { chosen: choose(fresh), validCount }
    : { chosen: nowhere, reasonKey: validation.invalidReasonKey, validCount };
}
