import { secureStorage } from "#/platform/storage";
import type { AccountRole } from "#/services/records";
import { ROLES } from "#/services/tokenStorage";

const LmrRoles = {
  AppUser: "AppUser",
  GlobalAdmin: "GlobalAdmin",
  PortalAdmin: "PortalAdmin",
  CmsAdmin: "CmsAdmin",
  UserAdmin: "UserAdmin",
  LiveTranslator: "LiveTranslator",
} as const satisfies { [Role in AccountRole]: Role };

const internalAdminRoles: readonly AccountRole[] = [
  LmrRoles.GlobalAdmin,
  LmrRoles.PortalAdmin,
  LmrRoles.CmsAdmin,
  LmrRoles.UserAdmin,
];

/** The roles that came with the tokens. Rejects if the stored value can't be read. */
export async function getUserRoles(): Promise<AccountRole[]> {
  const stored = await secureStorage.getItem(ROLES);
  return stored ? ((JSON.parse(stored) as AccountRole[] | null) ?? []) : [];
}

export const isLmrInternalAdmin = (roles: readonly AccountRole[]): boolean =>
  roles.some((role) => internalAdminRoles.includes(role));

/** Whether the roles alone grant live translation. An organization can grant it as well. */
export const isLiveTranslator = (roles: readonly AccountRole[]): boolean =>
  roles.includes(LmrRoles.GlobalAdmin) || roles.includes(LmrRoles.LiveTranslator);

/** Also true without any role. */
export const isOnlyAppUser = (roles: readonly AccountRole[]): boolean =>
  roles.every((role) => role === LmrRoles.AppUser);
