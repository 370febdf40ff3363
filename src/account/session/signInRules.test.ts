// @vitest-environment jsdom
import { expect, it } from "vitest";
import { getLandingSizes } from "#/account/landing/landingSizes";
import { isManagedConfigTrue } from "#/account/sso/managedAppConfig";
import {
  isOrganizationSsoConfigComplete,
  normalizeManagedSsoDomain,
  parseScopes,
} from "#/account/sso/organizationSso";
import { isValidEmail } from "#/services/emailAddress";
import { getErrorFeedbackMessageKey } from "#/texts/failureTexts";
import { organizationLoginSource } from "./LoginSource";

// The valid cases have text before a single @ and a dot inside the domain. The last case shows
// that a trailing line break is refused, not trimmed away.
it.each([
  ["a@b.c", true],
  ["anna.b@ward.clinic.example", true],
  ["", false],
  ["a@b", false],
  ["a b@c.d", false],
  ["a@b@c.d", false],
  ["@b.c", false],
  ["a@.c", false],
  ["a@b.c\n", false],
])("judges the address %j", (email, isValid) => expect(isValidEmail(email)).toBe(isValid));

// Text is trimmed and its case ignored, and 1 counts as on both as a number and as text. "yes" and
// 2 leave the flag off.
it.each([
  [" TRUE ", true],
  ["1", true],
  [1, true],
  [true, true],
  ["0", false],
  ["yes", false],
  [2, false],
  [undefined, false],
])("reads the managed flag %j", (value, isOn) => expect(isManagedConfigTrue(value)).toBe(isOn));

/**
 * A complete configuration that each case below overrides in part. The spaces and capitals in the
 * protocol and key must not make it incomplete.
 */
const config = {
  protocol: " OIDC ",
  providerKey: " North ",
  organizationName: "North",
  isRegisteredDomain: true,
  isEnabled: true,
  isForced: false,
  authParameters: { issuer: "https://id.example", clientId: "app" },
};

// A change replaces whole fields, so `authParameters: {}` drops the issuer and the client
// together. The last "saml" case passes because it keeps the parameters from `config`.
it.each([
  ["everything there", {}, true],
  ["no client", { authParameters: { issuer: "https://id.example", clientId: " " } }, false],
  ["switched off", { isEnabled: false }, false],
  ["a domain that isn't registered", { isRegisteredDomain: false }, false],
  ["a blank provider key", { providerKey: " " }, false],
  ["no protocol", { protocol: " " }, false],
  ["another protocol without parameters", { protocol: "saml", authParameters: {} }, false],
  ["another protocol with parameters", { protocol: "saml" }, true],
])("uses an organization's sign-in with %s", (_, change, isComplete) =>
  expect(isOrganizationSsoConfigComplete({ ...config, ...change })).toBe(isComplete),
);

it("normalizes scopes, domains and sources, and accepts unknown refusals", () => {
  // Commas and spaces both separate, and a double space adds no empty scope.
  expect(parseScopes("openid, email  profile,offline")).toHaveLength(4);
  // Separators alone leave no scope, so the default three are used.
  expect(parseScopes(" , ")).toEqual(["openid", "email", "profile"]);
  expect(normalizeManagedSsoDomain(" @@North.Example ")).toBe("north.example");
  expect(normalizeManagedSsoDomain(" @ ")).toBeUndefined();
  expect(organizationLoginSource(config.providerKey)).toBe("organization-north");
  expect(organizationLoginSource(" ")).toBe("organization-sso");
  // Plain objects inherit a `toString`, so a bare lookup by key would find a function instead of
  // falling back to the general message.
  expect(getErrorFeedbackMessageKey("toString")).toBe("genericError_withTryAgain");
  // 699 and 700 lie on either side of a step in the sizes: the gap goes from 10 to 12 there, and
  // is 20 at 760.
  expect([699, 700, 760].map((height) => getLandingSizes(height, false).slideGap)).toEqual([
    10, 12, 20,
  ]);
});
