/**
 * Labels for how a session begins, where an organization's label is built from its provider key.
 */
export type SocialProvider = "google" | "microsoft" | "apple";

/** How a session is opened. */
export type LoginSource =
  | "returning"
  | "MobileDeviceManagement"
  | "loginDetailsOrEmail"
  | "onCreation"
  | SocialProvider
  | `organization-${string}`;

export function organizationLoginSource(providerKey?: string | null): LoginSource {
  // `||` also catches a key that is blank after trimming: " North " gives "organization-north",
  // while null or " " gives "organization-sso".
  return `organization-${providerKey?.trim().toLowerCase() || "sso"}`;
}
