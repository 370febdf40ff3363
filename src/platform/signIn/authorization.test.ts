/*
 * Runs authorize against a provider made of two halves: a stubbed fetch that serves the
 * configuration and the tokens, and a browser object whose visit answers at once with a redirect.
 * visit stores the page's parameters in asked, and token() copies the nonce from there, so a token
 * can only be built after a visit. The tests spoil one part of an otherwise valid answer, then
 * check the outcome, the reason and the recorded token requests.
 */
import { generateKeyPairSync, sign } from "node:crypto";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { sha256 } from "#/platform/crypto";
import { authorize } from "./authorization";
import { SignInError } from "./SignInError";

const issuer = "https://id.example";
const { privateKey } = generateKeyPairSync("rsa", { modulusLength: 2048 });
const base = { clientId: "app", scopes: ["openid", "email"], redirectUrl: "" };

/**
 * Replaces or adds claims in the next token. An empty object leaves the token valid.
 */
let claims: Record<string, unknown>;
let tokenRequests: URLSearchParams[];
let asked: URLSearchParams;
let authorizationPage: string;

/**
 * Builds a signed ID token that suits the last visit. The overrides are spread last, so { exp:
 * 1000 } wins over now + 600 and gives a time in 1970, far outside the tolerance of 300 seconds.
 */
function token(): string {
  const now = Math.floor(Date.now() / 1000);
  const body = {
    iss: issuer,
    aud: "app",
    sub: "1",
    iat: now,
    exp: now + 600,
    nonce: asked.get("nonce"),
    ...claims,
  };
  const text = [{ alg: "RS256" }, body]
    .map((part) => Buffer.from(JSON.stringify(part)).toString("base64url"))
    .join(".");
  // The signature covers the encoded header and body with the dot between them, as a JWT requires.
  return `${text}.${sign("sha256", Buffer.from(text), privateKey).toString("base64url")}`;
}

beforeEach(() => {
  claims = {};
  tokenRequests = [];
  authorizationPage = `${issuer}/authorize`;
  // Answers by address: the configuration for discovery, a token for everything else. Requests
  // with fixed endpoints skip discovery, so they only reach the second part.
  vi.stubGlobal("fetch", async (url: string, init: RequestInit) => {
    if (url.endsWith("/openid-configuration")) {
      return Response.json({
        issuer,
        authorization_endpoint: authorizationPage,
        token_endpoint: `${issuer}/token`,
      });
    }
    // Recorded so that tests can read the verifier that was sent, or prove that no code was
    // exchanged.
    tokenRequests.push(new URLSearchParams(String(init.body)));
    return Response.json({ access_token: "a", token_type: "Bearer", id_token: token() });
  });
});
afterEach(() => vi.unstubAllGlobals());

/** A provider that sends the user back with the given answer. */
const provider = (answer: (state: string) => Record<string, string>) => ({
  redirectUrl: "https://app.example/back",
  // Sets asked before it calls answer, because an answer may contain a token, which needs the
  // nonce of this visit.
  visit: async (url: string) => {
    asked = new URL(url).searchParams;
    return `https://app.example/back?${new URLSearchParams(answer(asked.get("state") ?? ""))}`;
  },
});
const allowing = provider((state) => ({ code: "c1", state }));

it("exchanges the code for an ID token, with PKCE", async () => {
  const { idToken } = await authorize(
    { ...base, issuer, parameters: { prompt: "select_account", state: "mine" } },
    allowing,
  );
  expect(JSON.parse(atob(idToken.split(".")[1]!))).toMatchObject({ sub: "1" });
  expect(Object.fromEntries(asked)).toMatchObject({
    client_id: "app",
    scope: "openid email",
    prompt: "select_account",
    code_challenge_method: "S256",
  });
  // The caller's parameters are spread before authorize's own values, so a state among them is
  // replaced by the random one.
  expect(asked.get("state")).not.toBe("mine");
  const sent = tokenRequests[0]!;
  expect(sent.get("code")).toBe("c1");
  // sha256 returns hex digits, while the challenge is base64url, so the challenge is converted to
  // hex for the comparison.
  const digest = await sha256(sent.get("code_verifier") ?? "");
  expect(Buffer.from(asked.get("code_challenge") ?? "", "base64url").toString("hex")).toBe(digest);
});

it.each([
  ["accepts a valid token", {}, true],
  ["rejects a token with another nonce", { nonce: "other" }, false],
  ["rejects a token for another app", { aud: "another-app" }, false],
  ["rejects a token of another issuer", { iss: "https://elsewhere.example" }, false],
  ["rejects an expired token", { exp: 1000 }, false],
])("%s in a browser that gets tokens instead of codes", async (_, wrong, isTaken) => {
  claims = wrong;
  // Both isPage and givesPagesTheToken must be true, or authorize asks for a code instead.
  const page = { ...provider((state) => ({ id_token: token(), state })), isPage: true };
  const request = { ...base, issuer, givesPagesTheToken: true };
  if (isTaken) expect(await authorize(request, page)).toHaveProperty("idToken");
  else await expect(authorize(request, page)).rejects.toMatchObject({ reason: "failed" });
  expect(asked.get("response_type")).toBe("id_token");
  expect(tokenRequests).toEqual([]);
  // The state differs here, so the answer is rejected in every row, also in the one whose token is
  // valid.
  const forged = { ...provider(() => ({ id_token: token(), state: "other" })), isPage: true };
  await expect(authorize(request, forged)).rejects.toMatchObject({ reason: "failed" });
});

it("accepts a tenant's token from shared endpoints, but none from another host", async () => {
  const endpoints = {
    authorization: `${issuer}/common/authorize`,
    token: `${issuer}/common/token`,
  };
  // The origin of this issuer equals the server's, so withIssuerOf takes it over and the issuer
  // check passes. For the host below, the server keeps its own issuer and the check fails.
  claims = { iss: `${issuer}/tenant-7/v2.0` };
  await expect(authorize({ ...base, endpoints }, allowing)).resolves.toHaveProperty("idToken");
  claims = { iss: "https://elsewhere.example" };
  await expect(authorize({ ...base, endpoints }, allowing)).rejects.toMatchObject({
    reason: "failed",
  });
});

it("ignores a code that came with another state", async () => {
  const forged = provider(() => ({ code: "c1", state: "other" }));
  await expect(authorize({ ...base, issuer }, forged)).rejects.toMatchObject({ reason: "failed" });
  // The state is checked before the exchange, so the code must not have been sent anywhere.
  expect(tokenRequests).toEqual([]);
});

it.each([
  ["nonce", { nonce: "other" }],
  ["audience", { aud: "another-app" }],
  ["issuer", { iss: "https://elsewhere.example" }],
  ["time", { exp: 1000 }],
])("rejects a token with a wrong %s", async (_claim, wrong) => {
  claims = wrong;
  await expect(authorize({ ...base, issuer }, allowing)).rejects.toMatchObject({
    reason: "failed",
  });
});

// The first four fail on the protocol. In the third, "localhost:80" is only the user part and the
// host is id.example, so http isn't allowed. The last one is https, but its origin is neither the
// issuer's nor the token endpoint's.
it.each([
  "javascript:alert(1)//",
  "http://id.example/authorize",
  "http://localhost:80@id.example/authorize",
  "data:text/html,Hi",
  "https://another-provider.example/authorize",
])("doesn't open %s as the provider's page", async (address) => {
  authorizationPage = address;
  const visit = vi.fn();
  await expect(authorize({ ...base, issuer }, { ...allowing, visit })).rejects.toMatchObject({
    reason: "failed",
  });
  expect(visit).not.toHaveBeenCalled();
});

it("tells a cancelled sign-in from a failed one", async () => {
  const answering = (error: string) => provider((state) => ({ error, state }));
  // A SignInError from the browser passes through authorize unchanged, so its reason survives.
  const closed = { ...allowing, visit: () => Promise.reject(new SignInError("cancelled")) };
  await expect(authorize({ ...base, issuer }, answering("access_denied"))).rejects.toMatchObject({
    reason: "cancelled",
  });
  await expect(authorize({ ...base, issuer }, closed)).rejects.toMatchObject({
    reason: "cancelled",
  });
  await expect(authorize({ ...base, issuer }, answering("server_error"))).rejects.toMatchObject({
    reason: "failed",
  });
  // Plain http is refused for hosts other than this machine, so this fails at discovery.
  await expect(authorize({ ...base, issuer: "http://id.example" }, allowing)).rejects.toMatchObject(
    { reason: "failed" },
  );
});
