/*
 * Keeps the rules for accounts as plain functions over the server's shared `State`: lookup,
 * password strength, sign-in domains, invitations, creation and deletion. Comparisons of addresses
 * mostly go through `addressOf`, so case and outer spaces don't matter there. `createUser` and
 * `deleteUser` change the passed state directly, and each keeps users and their personal
 * organizations in step.
 */
import type { ErrorFeedbackKey, UserInfo } from "../src/services/records";
import { type OrganizationRecord, personalOrganization } from "./content/organizations";
import { type UserRecord, usualFeatureFlags } from "./content/users";
import type { State } from "./state";

/** Normalizes an e-mail address for comparisons. */
export const addressOf = (email: string): string => email.trim().toLowerCase();

/**
 * Needs a dot after the @, so "anna@clinic" fails. Spaces fail too, even outer ones, since nothing
 * is trimmed here.
 */
export const isAddress = (email: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email);

/**
 * Eight characters aren't enough alone: "aaaabbbb" has only two different ones and is refused,
 * while "abcdabcd" has four and passes.
 */
export function passwordRefusal(password: string): ErrorFeedbackKey | undefined {
  return password.length < 8 || new Set(password).size < 4 ? "PasswordTooWeak" : undefined;
}

/**
 * Without an @, `lastIndexOf` gives -1 and the whole text comes back, which is why
 * `isForcedDomain` looks for the @ first.
 */
export const domainOf = (email: string): string => email.slice(email.lastIndexOf("@") + 1);

export function isForcedDomain(state: State, email: string): boolean {
  return (
    email.includes("@") &&
    state.ssoDomains.some((entry) => entry.isForced && entry.domain === domainOf(email))
  );
}

/** Finds a user by e-mail address or user name. */
export function findUser(state: State, name: string): UserRecord | undefined {
  const wanted = addressOf(name);
  // User names are searched through all users first, so a matching user name wins over another
  // account's e-mail address.
  return (
    state.users.find((user) => addressOf(user.username) === wanted) ??
    state.users.find((user) => user.email !== undefined && addressOf(user.email) === wanted)
  );
}

/**
 * Blank name parts are dropped, and if none is left the result is undefined rather than an empty
 * string.
 */
export const fullName = (user: UserRecord): string | undefined =>
  user.name ??
  ([user.firstname, user.lastname]
    .map((name) => name?.trim())
    .filter(Boolean)
    .join(" ") ||
    undefined);

/**
 * Takes out the fields that clients must not get and passes on the rest, so a new private field of
 * `UserRecord` has to be named here as well.
 */
export function infoOf(state: State, user: UserRecord): UserInfo {
  const {
    password,
    roles: _roles,
    featureFlags: _flags,
    settings: _settings,
    isDeactivated: _off,
    organizations: _o,
    clinics: _c,
    ...info
  } = user;
  return {
    ...info,
    name: fullName(user),
    hasPassword: user.hasPassword ?? password !== undefined,
    hasPendingInvite: user.hasPendingInvite ?? pendingInvitations(state, user).length > 0,
  };
}

export function pendingInvitations(state: State, user: UserRecord): State["invitations"] {
  return state.invitations.filter(
    (entry) =>
      entry.status === "Pending" &&
      user.email !== undefined &&
      addressOf(entry.email) === addressOf(user.email),
  );
}

/** A new account gets a personal organization, which is named after its address and allows live translation. */
export function createUser(state: State, email: string, more: Partial<UserRecord>): UserRecord {
  // The counter is shared: with `lastId` at 40, the organization is made from 41 and the user
  // becomes "u42".
  const organization: OrganizationRecord = {
    ...personalOrganization(++state.lastId, email),
    permissions: ["AccessLiveTranslate"],
  };
  const user: UserRecord = {
    id: `u${++state.lastId}`,
    username: email,
    email,
    roles: ["AppUser"],
    featureFlags: { ...usualFeatureFlags },
    settings: {},
    isClinicAccount: false,
    isEmailConfirmed: false,
    isAccountSetupCompleted: false,
    isConsentingToEmailMarketing: false,
    isDeactivated: false,
    organizations: [{ organizationId: organization.id, role: "Owner" }],
    clinics: [],
    ...more,
  };
  state.organizations.push(organization);
  state.users.push(user);
  return user;
}

/** Deletes the account with all that belongs only to it. */
export function deleteUser(state: State, user: UserRecord): void {
  // Collected before the filters below, which remove an organization only if it is personal and
  // owned by this user. Shared ones stay.
  const own = new Set(
    user.organizations
      .filter((place) => place.role === "Owner")
      .map((place) => place.organizationId),
  );
  state.users = state.users.filter((entry) => entry !== user);
  state.playlists = state.playlists.filter((entry) => entry.userId !== user.id);
  state.libraryItems = state.libraryItems.filter((entry) => entry.userId !== user.id);
  state.organizations = state.organizations.filter(
    (entry) => entry.type !== "Personal" || !own.has(entry.id),
  );
}
