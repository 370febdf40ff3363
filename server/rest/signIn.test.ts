/*
 * Follows accounts through their whole life over HTTP: signing in by password or identity
 * provider, renewing and ending sessions, confirming an address, changing credentials and deleting
 * the account. The tests share one server that is reset before each of them. Requests under
 * /_control change the server's state directly, to bring about what would otherwise take time,
 * such as expired tokens and codes. Many tests are chains in which each step needs the token or
 * code gained in the one before.
 */
import { createHash } from "node:crypto";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { type TestServer, startTestServer } from "../testClient";

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
beforeEach(() => server.reset());
afterAll(() => server.close());

const logIn = (username: string, password = "test1234") =>
  server.send("POST /api/Account/Login", { body: { username, password } });
/**
 * The access token sent here is a mere filler: renewal depends on the refresh token alone.
 */
const refresh = (refreshToken: unknown) =>
  server.send("POST /api/account/refresh", { body: { token: "old", refreshToken } });
const info = (token: string) => server.send("GET /api/User/info", { token });

// The two rows for dora show the order of the checks: a wrong password is reported as such, and
// only the right one reveals that the account is deactivated.
test.each([
  ["sam@forced.example", "test1234", "OrganizationSsoRequired"],
  ["nobody@mail.example", "test1234", "UserNotFound"],
  ["anna@clinic.example", "TEST1234", "IncorrectPassword"],
  ["dora@mail.example", "wrong", "IncorrectPassword"],
  ["dora@mail.example", "test1234", "AccountDeactivated"],
])("%s with %s is refused: %s", async (username, password, errorFeedbackKey) => {
  const answer = await logIn(username, password);
  expect([answer.status, answer.json]).toEqual([401, { success: false, errorFeedbackKey }]);
});

test("a session lives until it is ended", async () => {
  // The user name is found regardless of case.
  const first = (await logIn("WALTER")).json as { token: string; refreshToken: string };
  expect((await info(first.token)).json).toMatchObject({
    id: "u14",
    username: "walter",
    name: "Walter Falk",
    hasPassword: true,
  });

  // Expires the access tokens walter has now and lets the next ones last 100 seconds.
  await server.send("POST /_control/tokens", {
    body: { userId: "u14", expireAccess: true, accessSeconds: 100 },
  });
  expect((await info(first.token)).status).toBe(401);
  const renewed = (await refresh(first.refreshToken)).json as {
    token: string;
    refreshToken: string;
    tokenExpiryDate: string;
  };
  // Renewal keeps the refresh token, which is why the same one can be tried again after the logout
  // below.
  expect(renewed.refreshToken).toBe(first.refreshToken);
  // The expiry should lie 100,000 ms ahead; 5 seconds of slack allow for the time the requests
  // take.
  expect(Math.abs(Date.parse(renewed.tokenExpiryDate) - Date.now() - 100_000)).toBeLessThan(5000);
  expect((await info(renewed.token)).status).toBe(200);

  // The expired token still ends its session.
  expect((await server.send("POST /api/Account/Logout", { token: first.token })).status).toBe(204);
  // Logging out with the first token also ends the renewed one and the refresh token, since all
  // belong to one session.
  expect([(await info(renewed.token)).status, (await refresh(first.refreshToken)).status]).toEqual([
    401, 401,
  ]);
});

test("a test can reject refresh tokens, and deactivate an account", async () => {
  const [anna, bo] = [
    (await logIn("anna@clinic.example")).json,
    (await logIn("bo@clinic.example")).json,
  ] as { token: string; refreshToken: string }[];
  // Applies to u1 only, so bo's renewal still succeeds.
  await server.send("POST /_control/tokens", { body: { userId: "u1", rejectRefresh: true } });
  expect([
    (await refresh(anna?.refreshToken)).status,
    (await refresh(bo?.refreshToken)).status,
  ]).toEqual([401, 200]);
  // Deactivation takes effect on tokens that were already issued, not just on the next login.
  await server.send("PATCH /_control/records/users/u2", { body: { isDeactivated: true } });
  expect([(await info(bo?.token ?? "")).status, (await refresh(bo?.refreshToken)).status]).toEqual([
    401, 401,
  ]);
});

test("a new account confirms its address, and is gone when it is deleted", async () => {
  // The plus sign is deliberate: in a query it would be read as a space, so the address has to be
  // encoded where it is checked for availability.
  const email = "new+one@mail.example";
  const register = (address: string, password: string) =>
    server.send("POST /api/account/register", {
      body: { email: address, password, sendVerificationCode: false },
    });
  const refusals = [];
  // Each pair breaks one rule. The capitals in ANNA show that an existing account is recognized
  // regardless of case, and "aaaabbbb" is refused although it is as long as the accepted
  // "test1234".
  for (const [address, password] of [
    ["nonsense", "test1234"],
    ["a@forced.example", "test1234"],
    ["ANNA@clinic.example", "test1234"],
    [email, "aaaabbbb"],
  ]) {
    const { status, json } = await register(address ?? "", password ?? "");
    refusals.push([status, (json as { errorFeedbackKey: string }).errorFeedbackKey]);
  }
  expect(refusals).toEqual([
    [400, "InvalidEmail"],
    [400, "OrganizationSsoRequired"],
    [409, "UserAlreadyExists"],
    [400, "PasswordTooWeak"],
  ]);

  const free = async () =>
    (await server.send(`GET /api/user/is-username-available?username=${encodeURIComponent(email)}`))
      .json;
  expect(await free()).toBe(true);
  // The space in front and the capitals don't make a different address: the name is taken
  // afterwards, and the login below uses the plain form.
  expect((await register(` ${email.toUpperCase()}`, "  pass word")).status).toBe(204);
  expect(await free()).toBe(false);
  const { token } = (await logIn(email, "  pass word")).json as { token: string };
  const record = (await info(token)).json as Record<string, unknown>;
  expect(record).toMatchObject({
    username: email,
    isEmailConfirmed: false,
    isAccountSetupCompleted: false,
    isConsentingToEmailMarketing: false,
  });
  // The question hasn't been answered yet, so the field is left out instead of being false.
  expect(record).not.toHaveProperty("isHealthcareProfessional");
  // Registering also creates a personal organization, named after the address and owned by the new
  // user.
  expect((await server.send("GET /api/user/organizations", { token })).json).toMatchObject([
    { name: email, type: "Personal", role: "Owner" },
  ]);

  await server.send("POST /api/account/verification-code", {
    body: { email, type: "ConfirmEmail" },
  });
  // Read before the resend, because afterwards codeOf returns the newer code.
  const old = await server.codeOf(email);
  await server.send("POST /api/account/verification-code/resend", {
    body: { email, type: "ConfirmEmail" },
  });
  const code = await server.codeOf(email);
  const verify = async (given: string) =>
    (
      await server.send("POST /api/account/verification-code/verify", {
        body: { email, code: given, type: "ConfirmEmail" },
      })
    ).json;
  // Two codes can be equal by chance, and then the old one would rightly be accepted, so the check
  // is made only if they differ.
  if (old !== code)
    expect(await verify(old)).toEqual({
      success: false,
      errorFeedbackKey: "InvalidVerificationCode",
    });
  // Verifying doesn't use the code up, so it succeeds twice and the code still works for the
  // confirmation.
  expect([await verify(code), await verify(code)]).toEqual([{ success: true }, { success: true }]);
  const confirm = () =>
    server.send("POST /api/account/confirm-email", {
      token,
      body: { email, verificationCode: code },
    });
  // Confirming does use it up: the second attempt with the same code gets 400.
  expect([(await confirm()).status, (await confirm()).status]).toEqual([204, 400]);
  expect((await info(token)).json).toMatchObject({ isEmailConfirmed: true });

  // No address is given here; the token tells whose account the code is for.
  await server.send("POST /api/account/verification-code", {
    token,
    body: { type: "DeleteAccount" },
  });
  const last = await server.codeOf(email);
  // The body is the bare code, not an object.
  expect((await server.send("DELETE /api/account", { token, body: last })).status).toBe(204);
  // The token stops working together with the account, and the login then reports an unknown user
  // rather than a wrong password.
  expect((await info(token)).status).toBe(401);
  expect((await logIn(email, "  pass word")).json).toMatchObject({
    errorFeedbackKey: "UserNotFound",
  });
});

test("codes allow a new password and a new address, until they expire", async () => {
  const ask = (email: string, type: string) =>
    server.send("POST /api/account/verification-code", { as: "anna", body: { email, type } });
  // An address without an account is answered with 204 too, so the status alone doesn't tell
  // whether a code was made.
  expect((await ask("nobody@mail.example", "ResetPassword")).status).toBe(204);
  expect(await server.codeOf("nobody@mail.example")).toBe("");

  await ask("sam@forced.example", "ResetPassword");
  // The code has to be read before the next request expires it.
  const body = {
    email: "sam@forced.example",
    password: "test5678",
    verificationCode: await server.codeOf("sam@forced.example"),
  };
  // Makes the code expire at once. The refusal then names an expired code, not an invalid one.
  await server.send("DELETE /_control/codes?email=sam@forced.example");
  const late = await server.send("POST /api/account/password-reset/app", { body });
  expect([late.status, late.json]).toEqual([400, { errorFeedbackKey: "ExpiredVerificationCode" }]);

  const change = (email: string, code: string) =>
    server.send("PUT /api/user/email", { as: "anna", body: { email, code } });
  // No code was requested for this address, yet the answer is about the address: whether it is
  // taken is checked before the code.
  expect((await change("bo@clinic.example", "000000")).json).toEqual({
    errorFeedbackKey: "EmailAlreadyLinked",
  });
  // The code is requested for the new address, so the change needs access to that mailbox and not
  // to the old one.
  await ask("anna@new.example", "UpdateEmail");
  expect((await change("anna@new.example", await server.codeOf("anna@new.example"))).status).toBe(
    204,
  );
  expect([
    (await logIn("anna@new.example")).status,
    (await logIn("anna@clinic.example")).status,
  ]).toEqual([200, 401]);

  const password = (currentPassword: string, newPassword: string) =>
    server.send("POST /api/account/changePassword", {
      as: "anna",
      body: { currentPassword, newPassword },
    });
  // The two refused attempts must leave the password alone, since the third still gives "test1234"
  // as the current one.
  expect([
    (await password("wrong", "new12345")).status,
    (await password("test1234", "short")).status,
    (await password("test1234", "new12345")).status,
  ]).toEqual([401, 400, 204]);
  expect((await logIn("anna@new.example", "new12345")).status).toBe(200);
});

test("single sign-on is chosen by the domain, and rejects unsigned tokens", async () => {
  const discover = (body: unknown) =>
    server.send("POST /api/account/organization-sso/discover", { body });
  // Only the part after the @ decides, so x needs no account.
  expect((await discover({ email: "x@forced.example" })).json).toEqual({
    protocol: "oidc",
    providerKey: "forced",
    organizationName: "Forced Hospital",
    isRegisteredDomain: true,
    isEnabled: true,
    isForced: true,
    authParameters: {
      issuer: `${server.origin}/oidc`,
      clientId: "local-app",
      scopes: "openid, email profile",
    },
  });
  expect((await discover({ domain: "clinic.example" })).status).toBe(404);
  // A token with a header, claims and an empty signature. It names the address of an existing
  // account, so nothing but the token itself can be the reason for the refusal.
  const unsigned = `${btoa('{"alg":"none"}')}.${btoa('{"email":"anna@clinic.example","sub":"1"}')}.`;
  const answer = await server.send("POST /api/account/validate-sso-token", {
    body: { provider: "google", token: unsigned },
  });
  expect([answer.status, answer.json]).toEqual([401, { success: false }]);
});

/** Gets an ID token like the app does. */
async function idTokenOf(email: string): Promise<string> {
  // PKCE asks for a verifier of 43 to 128 characters.
  const verifier = "v".repeat(50);
  const client = { client_id: "local-app", redirect_uri: "local-app:/oauth2redirect" };
  // The redirect leads to the app's own scheme, which fetch can't open, so it is not followed and
  // the code is taken from its Location header. Only the SHA-256 hash of the verifier is sent at
  // this step.
  const allowed = await fetch(`${server.origin}/oidc/authorize`, {
    method: "POST",
    redirect: "manual",
    body: new URLSearchParams({
      ...client,
      email,
      answer: "allow",
      response_type: "code",
      state: "s",
      code_challenge_method: "S256",
      code_challenge: createHash("sha256").update(verifier).digest("base64url"),
    }),
  });
  const code = new URL(allowed.headers.get("Location") ?? "").searchParams.get("code") ?? "";
  // The verifier itself follows now, so that the provider can compare it with the hash from the
  // first step. Client and redirect address are the same as before.
  const body = new URLSearchParams({
    ...client,
    grant_type: "authorization_code",
    code,
    code_verifier: verifier,
  });
  const granted = (await (
    await fetch(`${server.origin}/oidc/token`, { method: "POST", body })
  ).json()) as { id_token: string };
  return granted.id_token;
}

test("a token of the identity provider signs in, and creates an account if there is none", async () => {
  const google = async (email: string) =>
    (
      await server.send("POST /api/account/validate-sso-token", {
        body: { provider: "google", token: await idTokenOf(email), firstName: "Kim" },
      })
    ).json;
  // Anna has an account, so the token signs her in to it.
  expect(await google("anna@clinic.example")).toMatchObject({
    isNewUser: false,
    authResult: { success: true, roles: ["AppUser"] },
  });
  const made = (await google("kim@mail.example")) as {
    isNewUser: boolean;
    authResult: { token: string };
  };
  expect(made.isNewUser).toBe(true);
  // The address counts as confirmed because the provider vouches for it, and there is no password
  // until one is set.
  expect((await info(made.authResult.token)).json).toMatchObject({
    name: "Kim",
    isEmailConfirmed: true,
    hasPassword: false,
  });

  const organization = async (domain: string, email: string) =>
    (
      await server.send("POST /api/account/organization-sso/authenticate", {
        body: { domain, token: await idTokenOf(email) },
      })
    ).status;
  // Sam's address belongs to the domain. Anna's token is valid but for another domain, hence 401,
  // and clinic.example has no single sign-on, hence 404.
  expect([
    await organization("forced.example", "sam@forced.example"),
    await organization("forced.example", "anna@clinic.example"),
    await organization("clinic.example", "anna@clinic.example"),
  ]).toEqual([200, 401, 404]);
});

test("the settings contain only what was chosen", async () => {
  const settings = async () => (await server.send("GET /api/user/settings", { as: "anna" })).json;
  expect(await settings()).toEqual({});
  // Assigning "__proto__" on an ordinary object would set its prototype instead of storing an
  // entry, so this key checks that settings are kept as plain data.
  for (const key of ["SelectedPackageKeys", "__proto__"])
    await server.send("POST /api/user/settings", { as: "anna", body: { key, value: "kids,md" } });
  // Entries are compared because they list own properties only, in the order they were saved.
  expect(Object.entries((await settings()) as object)).toEqual([
    ["SelectedPackageKeys", "kids,md"],
    ["__proto__", "kids,md"],
  ]);
  await server.send("DELETE /api/user/settings?settingsKey=SelectedPackageKeys", { as: "anna" });
  expect(Object.keys((await settings()) as object)).toEqual(["__proto__"]);
});
