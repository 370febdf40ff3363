/*
 * Signs users in by password or by a token of the identity provider, and renews and ends their
 * sessions. Both ways of signing in end in one function that turns away deactivated accounts and
 * begins the session. For an organization's single sign-on, the domain is looked up first and the
 * token's address must then belong to it.
 */
import type {
  AuthResult,
  ErrorFeedbackKey,
  OrganizationSsoConfig,
} from "../../src/services/records";
import { addressOf, createUser, domainOf, findUser, isForcedDomain } from "../accounts";
import type { Backend } from "../backend";
import type { UserRecord } from "../content/users";
import { Refusal } from "../http/refusal";
import type { Call } from "./call";
import type { Endpoints } from "./endpoints";

/**
 * Without a key the field is left out of the body altogether, as for a token that can't be
 * verified.
 */
const refused = (errorFeedbackKey?: ErrorFeedbackKey): Refusal =>
  new Refusal(401, {
    success: false,
    ...(errorFeedbackKey && { errorFeedbackKey }),
  } satisfies AuthResult);

export function signInEndpoints(
  api: Endpoints,
  { state, sessions, identityProvider }: Backend,
): void {
  // Call this only once the user has proved who they are, because it checks nothing but the
  // deactivation.
  function signIn(user: UserRecord): AuthResult {
    if (user.isDeactivated) throw refused("AccountDeactivated");
    return { success: true, ...sessions.begin(user) };
  }

  api.open("POST /api/Account/Login", (call) => {
    const [username, password] = [call.text("username", true), call.text("password", true)];
    // Comes before the user is looked up, so an address of a forced domain gets this answer
    // whether or not it has an account.
    if (isForcedDomain(state, addressOf(username))) throw refused("OrganizationSsoRequired");
    const user = findUser(state, username);
    if (!user) throw refused("UserNotFound");
    // Accounts created through a token have no password and are refused here like a wrong one.
    if (user.password === undefined || user.password !== password)
      throw refused("IncorrectPassword");
    return signIn(user);
  });

  api.open("POST /api/account/refresh", (call) => {
    const grant = sessions.renew(call.text("refreshToken", true));
    if (!grant) throw new Refusal(401);
    return grant;
  });

  api.open("POST /api/Account/Logout", (call) => sessions.end(call.accessToken));

  function ssoDomain(call: Call) {
    const email = call.optionalText("email");
    const domain =
      email === undefined ? addressOf(call.text("domain")) : domainOf(addressOf(email));
    const found = state.ssoDomains.find((entry) => entry.domain === domain);
    if (!found) throw new Refusal(404);
    return found;
  }

  api.open("POST /api/account/organization-sso/discover", (call): OrganizationSsoConfig => {
    const { organizationName, providerKey, isForced, clientId } = ssoDomain(call);
    return {
      protocol: "oidc",
      providerKey,
      organizationName,
      isRegisteredDomain: true,
      isEnabled: true,
      isForced,
      authParameters: { issuer: `${call.origin}/oidc`, clientId, scopes: "openid, email profile" },
    };
  });

  /** Creates an account if the address has none. */
  async function signInWithToken(call: Call, domain?: string, names: Partial<UserRecord> = {}) {
    const claims = await identityProvider.verify(call.text("token"));
    const email = claims && addressOf(claims.email);
    // Claims that fail verification and an address outside the required domain get the same
    // answer, without a key.
    if (!email || (domain !== undefined && domainOf(email) !== domain)) throw refused();
    const known = findUser(state, email);
    // The names are used only for a new account; a known user keeps their own.
    const authResult = signIn(
      known ?? createUser(state, email, { isEmailConfirmed: true, ...names }),
    );
    return { isNewUser: !known, authResult };
  }

  // The domain is looked up while the arguments are evaluated, so an unknown one gives 404 before
  // the token is verified.
  api.open("POST /api/account/organization-sso/authenticate", (call) =>
    signInWithToken(call, ssoDomain(call).domain),
  );

  api.open("POST /api/account/validate-sso-token", (call) => {
    call.oneOf("provider", ["google", "microsoft", "apple"]);
    const [firstname, lastname] = [call.optionalText("firstName"), call.optionalText("lastName")];
    // Absent or empty names are left out, so they can't override what createUser sets.
    return signInWithToken(call, undefined, {
      ...(firstname && { firstname }),
      ...(lastname && { lastname }),
    });
  });
}
