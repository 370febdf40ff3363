import type { UserManagementAction } from "#/state/sheets";
import type { Id, ManagedUser } from "#/services/records";
import type { AppTextKey } from "#/texts/AppTextKey";

export type ManagedUserStatus = "active" | "pending" | "expired";

/** A name that consists of blanks counts as missing. */
export const getManagedUserName = ({ name }: ManagedUser): string => name?.trim() ?? "";

const findClinicConnection = ({ clinicConnections }: ManagedUser, wantedId: Id) =>
  clinicConnections?.find(({ clinicId }) => clinicId === wantedId);

/** Users of the whole organization have access to every clinic. */
export const getUsersWithAccessToClinic = (
  users: readonly ManagedUser[],
  organizationId: Id,
  clinicId: Id,
): ManagedUser[] =>
  users.filter(
    (user) =>
      user.organizationConnection?.organizationId === organizationId ||
      findClinicConnection(user, clinicId) !== undefined,
  );

/** The action that a manager of the clinic has for a user, if any. */
export function getUserManagementAction(
  user: ManagedUser,
  clinicId: Id,
  ownUserId: string | undefined,
): UserManagementAction | undefined {
  if (user.organizationConnection || (user.id && user.id === ownUserId)) return undefined;
  const connection = findClinicConnection(user, clinicId);
  if (connection?.role !== "AppUser") return undefined;
  if (user.isInvite) {
    const { invitationId } = connection;
    return invitationId ? { type: "cancelInvitation", invitationId } : undefined;
  }
  return user.id ? { type: "removeUser", userId: user.id } : undefined;
}

const byName = new Intl.Collator(undefined, { sensitivity: "base" });

/** Invitations first, then by name, or by e-mail address if the name is missing. */
export const sortManagedUsers = (users: readonly ManagedUser[]): ManagedUser[] =>
  [...users].sort(
    (a, b) =>
      Number(b.isInvite ?? false) - Number(a.isInvite ?? false) ||
      byName.compare(getManagedUserName(a) || a.email, getManagedUserName(b) || b.email),
  );

export const getManagedUserKey = (user: ManagedUser, clinicId: Id): string =>
  user.id ??
  user.organizationConnection?.invitationId ??
  findClinicConnection(user, clinicId)?.invitationId ??
  user.email;

const roleKeys: Partial<Record<string, AppTextKey>> = {
  Owner: "userManagement_owner",
  Admin: "userManagement_admin",
};
const statusKeys: Record<ManagedUserStatus, AppTextKey> = {
  active: "userManagement_active",
  pending: "userManagement_invitationPending",
  expired: "userManagement_invitationExpired",
};

export function describeManagedUser(user: ManagedUser, clinicId: Id) {
  const connection = findClinicConnection(user, clinicId);
  const role = user.organizationConnection?.role ?? connection?.role ?? "";
  const invitationStatus =
    user.organizationConnection?.invitationStatus || connection?.invitationStatus;
  const status: ManagedUserStatus = !user.isInvite
    ? "active"
    : invitationStatus === "Expired"
      ? "expired"
      : "pending";
  return {
    roleKey: roleKeys[role] ?? ("userManagement_appUser" satisfies AppTextKey),
    status,
    statusKey: statusKeys[status],
  };
}
