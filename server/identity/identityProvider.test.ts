/*
 * Runs the identity provider behind a real HTTP server and talks to it as a browser and a standard
 * OpenID Connect client would. Each test gets a new provider and server, so codes and keys don't
 * carry over. `asked` holds a valid authorization request. Tests override some of its values, load
 * the form, post it back, and read the outcome from the redirect address or the token endpoint.
 */
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import express from "express";
import * as oauth from "oauth4webapi";
import { afterEach, beforeEach, expect, it } from "vitest";
import type { IdentityProvider } from "../contracts";
import { receiveBody } from "../http/receivedBody";
import { createIdentityProvider } from "./identityProvider";

const insecure = { [oauth.allowInsecureRequests]: true };
const client: oauth.Client = { client_id: "local-app" };
/**
 * Has a query of its own, so the tests can see that the answer's values are added to it and don't
 * replace it.
 */
const redirectUri = "http://localhost:19006/callback?from=app";
const verifier = oauth.generateRandomCodeVerifier();

let provider: IdentityProvider;
let server: Server;
let origin: string;
let asked: Record<string, string>;

beforeEach(async () => {
  provider = createIdentityProvider();
  const app = express();
  app.use(receiveBody);
  provider.attach(app);
  server = createServer(app);
  // Port 0 lets the system pick a free port, so the address is known only after listening has
  // begun.
  await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  // `state` holds characters that are special in HTML and in URLs, so it comes back intact only if
  // it is escaped and decoded properly on the whole way.
  asked = {
    client_id: client.client_id,
    redirect_uri: redirectUri,
    response_type: "code",
    scope: "openid email",
    state: `s&"<b>`,
    nonce: "n1",
    code_challenge: await oauth.calculatePKCECodeChallenge(verifier),
    code_challenge_method: "S256",
  };
});

afterEach(() => {
  server.closeAllConnections();
  server.close();
});

const openPage = (values: Record<string, string>, path = "/oidc/authorize") =>
  fetch(`${origin}${path}?${new URLSearchParams(values)}`, { redirect: "manual" });

/** Sends the page's form with its hidden values. */
async function answer(email: string, button: string, more = {}): Promise<Response> {
  const html = await (await openPage({ ...asked, ...more })).text();
  const form = new URLSearchParams({ email, answer: button });
  // Copies the hidden fields as a browser would. The pattern relies on the order in which the page
  // writes the attributes, and the values are unescaped again: `&#38;` becomes `&`.
  for (const [, name = "", value = ""] of html.matchAll(
    /type="hidden" name="([^"]*)" value="([^"]*)"/g,
  )) {
    form.set(
      name,
      value.replace(/&#(\d+);/g, (_sign, code) => String.fromCharCode(Number(code))),
    );
  }
  return fetch(`${origin}/oidc/authorize`, { method: "POST", body: form, redirect: "manual" });
}

it("signs in a standard client, once per code", async () => {
  const issuer = new URL(`${origin}/oidc`);
  const as = await oauth.processDiscoveryResponse(
    issuer,
    await oauth.discoveryRequest(issuer, insecure),
  );
  // With an address on this machine, `/oidc/token` would refuse the exchange, so this test uses a
  // phone app's address.
  const phoneApp = "local-app:/oauth2redirect";
  const allowed = await answer(" Anna@Clinic.example", "allow", { redirect_uri: phoneApp });
  const back = new URL(allowed.headers.get("location") ?? "");
  const values = oauth.validateAuthResponse(as, client, back, asked.state);
  // A function, because the same exchange is sent twice: the first has to succeed, the second has
  // to get 400 as the code is used up.
  const exchange = () =>
    oauth.authorizationCodeGrantRequest(
      as,
      client,
      oauth.None(),
      values,
      phoneApp,
      verifier,
      insecure,
    );
  const response = await exchange();
  const tokens = await oauth.processAuthorizationCodeResponse(as, client, response, {
    expectedNonce: "n1",
    requireIdToken: true,
  });
  await oauth.validateApplicationLevelSignature(as, response, insecure);
  const claims = oauth.getValidatedIdTokenClaims(tokens);
  expect(claims).toMatchObject({ email: "anna@clinic.example", email_verified: true });
  expect(await provider.verify(tokens.id_token ?? "")).toEqual({
    email: "anna@clinic.example",
    sub: claims?.sub,
  });
  expect((await exchange()).status).toBe(400);

  // Another provider has its own key pair, so it must not accept this token. The access token
  // isn't a JWT and has to fail as well.
  expect(await createIdentityProvider().verify(tokens.id_token ?? "")).toBeUndefined();
  expect(await provider.verify(tokens.access_token)).toBeUndefined();
});

it("returns the token itself to a web page, and nothing for its code", async () => {
  const code = new URL(
    (await answer("anna@clinic.example", "allow")).headers.get("location") ?? "",
  ).searchParams.get("code");
  const body = new URLSearchParams({
    grant_type: "authorization_code",
    code: code ?? "",
    client_id: client.client_id,
    redirect_uri: redirectUri,
    code_verifier: verifier,
  });
  // The redirect address is on this machine, so this path refuses the request before it looks up
  // the code.
  const refused = await fetch(`${origin}/oidc/token`, { method: "POST", body });
  expect(await refused.text()).toContain("client_secret is missing");

  const given = await answer("anna@clinic.example", "allow", { response_type: "id_token" });
  const back = new URL(given.headers.get("location") ?? "");
  expect(Object.fromEntries(back.searchParams)).toEqual({ from: "app" });
  const token = new URLSearchParams(back.hash.slice(1)).get("id_token") ?? "";
  expect(await provider.verify(token)).toMatchObject({ email: "anna@clinic.example" });
});

it.each([
  ["another verifier", { code_verifier: oauth.generateRandomCodeVerifier() }],
  ["another client", { client_id: "other" }],
  ["another redirect address", { redirect_uri: "http://localhost:1/" }],
])("gives no token for %s", async (_name, changed) => {
  const back = new URL(
    (await answer("anna@clinic.example", "allow")).headers.get("location") ?? "",
  );
  const form = {
    grant_type: "authorization_code",
    code: back.searchParams.get("code") ?? "",
    client_id: client.client_id,
    redirect_uri: redirectUri,
    code_verifier: verifier,
  };
  const send = (body: Record<string, string>) =>
    fetch(`${origin}/common/oauth2/v2.0/token`, {
      method: "POST",
      body: new URLSearchParams(body),
    });
  expect((await send({ ...form, ...changed })).status).toBe(400);
  // The failed attempt has used up the code, so even the right values get no token afterwards.
  expect((await send(form)).status).toBe(400);
});

it("reports that the user refused, and asks again for an invalid address", async () => {
  const back = new URL((await answer("", "cancel")).headers.get("location") ?? "");
  expect(Object.fromEntries(back.searchParams)).toEqual({
    from: "app",
    error: "access_denied",
    state: asked.state,
  });
  // This isn't a valid address, so the form comes back with the text in its input, where it must
  // not appear as a raw tag.
  const again = await answer(`"><script>`, "allow");
  expect([again.status, (await again.text()).includes("<script")]).toEqual([400, false]);
});

it("redirects to this machine only, and never without a code challenge", async () => {
  for (const address of [
    "https://evil.example/",
    "http://localhost.evil.example/",
    "http://127.0.0.1@evil.example/",
    "javascript:alert(1)",
    "//localhost",
  ]) {
    const response = await openPage({ ...asked, redirect_uri: address });
    expect([address, response.status, response.headers.get("location")]).toEqual([
      address,
      400,
      null,
    ]);
  }
  // Here the redirect address is accepted, so the error goes back to the app instead of onto a
  // page.
  const { code_challenge: _without, ...plain } = asked;
  expect(
    (await openPage(plain, "/common/oauth2/v2.0/authorize")).headers.get("location"),
  ).toContain("error=invalid_request");
});
