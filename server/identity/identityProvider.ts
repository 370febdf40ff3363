/*
 * Acts as a small OpenID Connect provider whose sign-in is a form for an e-mail address. A GET
 * shows the form, its POST leads back to the app with a code or with the ID token itself, and the
 * token endpoint trades a code for an ID token. Grants and the key pair live in memory and belong
 * to one provider, so another one accepts neither its codes nor its tokens. `refused` has to check
 * the redirect address before `leave` sends anything there.
 */
import { createHash, randomBytes } from "node:crypto";
import type { Response } from "express";
import { exportJWK, generateKeyPair, jwtVerify, SignJWT } from "jose";
import type { IdentityProvider } from "../contracts";
import { originOf } from "../http/origin";
import { authorizationPage, refusalPage } from "./authorizationPage";
import { leadsToThisMachine } from "./leadsToThisMachine";

/**
 * What the user allowed. With a code, it waits in memory until the exchange. `origin` is that of
 * the request in which the user allowed it, so the token's issuer doesn't depend on the host name
 * that the exchange uses.
 */
interface Grant {
  email: string;
  clientId: string;
  redirectUri: string;
  challenge: string;
  nonce: string;
  origin: string;
  expires: number;
}

const codeLifeMs = 300_000;
const mostCodes = 1000;
const authorizePaths = ["/oidc/authorize", "/common/oauth2/v2.0/authorize"];
const tokenPaths = ["/oidc/token", "/common/oauth2/v2.0/token"];
/**
 * The form sends these back, since nothing is stored between the GET and the POST. `login_hint`
 * isn't needed again: it only fills the input.
 */
const carriedNames = [
  "client_id",
  "redirect_uri",
  "response_type",
  "state",
  "nonce",
  "code_challenge",
  "code_challenge_method",
];

/** The values that were sent once and as text. */
function textsOf(values: unknown): Record<string, string> {
  // A name that is repeated in the query arrives as an array and is dropped, so two `redirect_uri`
  // values are refused just like none.
  return Object.fromEntries(
    Object.entries(values ?? {}).filter(
      (entry): entry is [string, string] => typeof entry[1] === "string",
    ),
  );
}

const carriedIn = (asked: Record<string, string>) =>
  Object.fromEntries(Object.entries(asked).filter(([name]) => carriedNames.includes(name)));

/**
 * Serves both the check of the code challenge, for which S256 prescribes base64url without
 * padding, and the token's subject. The 32 bytes of a hash give 43 characters, the length that
 * `refused` demands of a challenge.
 */
const sha256 = (text: string) => createHash("sha256").update(text).digest("base64url");

/** The redirect addresses of phone apps that are built for this server. They don't point to this machine. */
const leadsToPhoneApp = (address?: string) =>
  address === "local-app:/oauth2redirect" || address === "msauth.app.lumaro://auth";

export function createIdentityProvider(): IdentityProvider {
  const keyId = randomBytes(8).toString("hex");
  const keys = generateKeyPair("RS256", { extractable: true });
  const grants = new Map<string, Grant>();

  function show(response: Response, status: number, html: string): void {
    // The page needs no script and loads nothing, so just its inline styles are let through.
    // `frame-ancestors` keeps other pages from embedding the form.
    response
      .status(status)
      .set(
        "Content-Security-Policy",
        "default-src 'none'; style-src 'unsafe-inline'; base-uri 'none'; frame-ancestors 'none'",
      )
      .set("Cache-Control", "no-store")
      .type("html")
      .send(html);
  }

  function leave(
    response: Response,
    asked: Record<string, string>,
    answer: Record<string, string>,
  ): void {
    // `new URL` throws for text that it can't parse, so the address must have passed `refused`.
    // With a code, the address keeps its own query: `?from=app` becomes `?from=app&code=...`.
    const address = new URL(asked.redirect_uri ?? "");
    const values = Object.entries({
      ...answer,
      ...(asked.state !== undefined && { state: asked.state }),
    });
    // The token is in the fragment, which browsers don't send to the server.
    if (asked.response_type === "id_token") address.hash = String(new URLSearchParams(values));
    else for (const [name, value] of values) address.searchParams.set(name, value);
    // 303 makes the browser open the app's address with GET, although the form was sent with POST.
    response.set("Cache-Control", "no-store").redirect(303, address.href);
  }

  /** Answers an invalid request. Returns whether it did. */
  function refused(response: Response, asked: Record<string, string>): boolean {
    // The order matters: until the client and the redirect address are accepted, an error is shown
    // on a page, because nothing may be sent to an unchecked address. Later errors go back to the
    // app.
    if (!asked.client_id)
      show(response, 400, refusalPage("The app didn't say which one it is (client_id)."));
    else if (!leadsToThisMachine(asked.redirect_uri ?? "") && !leadsToPhoneApp(asked.redirect_uri))
      show(response, 400, refusalPage("The way back (redirect_uri) must lead to this machine."));
    else if (asked.response_type === "id_token" && !asked.nonce)
      leave(response, asked, { error: "invalid_request", error_description: "A nonce is needed." });
    else if (asked.response_type === "id_token") return false;
    else if (asked.response_type !== "code")
      leave(response, asked, { error: "unsupported_response_type" });
    else if (
      asked.code_challenge_method !== "S256" ||
      !/^[\w-]{43}$/.test(asked.code_challenge ?? "")
    ) {
      leave(response, asked, {
        error: "invalid_request",
        error_description: "A code challenge (S256) is needed.",
      });
    } else return false;
    return true;
  }

  const grantFor = (asked: Record<string, string>, email: string, origin: string): Grant => ({
    email,
    origin,
    clientId: asked.client_id ?? "",
    redirectUri: asked.redirect_uri ?? "",
    challenge: asked.code_challenge ?? "",
    nonce: asked.nonce ?? "",
    expires: Date.now() + codeLifeMs,
  });

  function codeFor(given: Grant): string {
    // Removes expired grants and, while the map is full, the oldest ones, as a map keeps the order
    // of insertion. With 1000 valid grants the first is deleted, 999 remain, the loop deletes no
    // more, and the new grant makes it 1000 again.
    for (const [code, grant] of grants)
      if (grant.expires < Date.now() || grants.size >= mostCodes) grants.delete(code);
    const code = randomBytes(24).toString("base64url");
    grants.set(code, given);
    return code;
  }

  async function idToken(grant: Grant): Promise<string> {
    const claims = {
      email: grant.email,
      email_verified: true,
      ...(grant.nonce ? { nonce: grant.nonce } : {}),
    };
    // The subject is a hash of the address, so the same address gets the same `sub` at each
    // sign-in. `kid` matches the key that `/oidc/keys` publishes.
    return new SignJWT(claims)
      .setProtectedHeader({ alg: "RS256", kid: keyId, typ: "JWT" })
      .setIssuer(`${grant.origin}/oidc`)
      .setAudience(grant.clientId)
      .setSubject(sha256(grant.email))
      .setIssuedAt()
      .setExpirationTime("1h")
      .sign((await keys).privateKey);
  }

  return {
    attach(app) {
      app.get("/oidc/.well-known/openid-configuration", (request, response) => {
        // Clients compare this with the issuer in the token, so it has to be built just as in
        // `idToken`.
        const issuer = `${originOf(request)}/oidc`;
        response.json({
          issuer,
          authorization_endpoint: `${issuer}/authorize`,
          token_endpoint: `${issuer}/token`,
          jwks_uri: `${issuer}/keys`,
          response_types_supported: ["code", "id_token"],
          grant_types_supported: ["authorization_code"],
          subject_types_supported: ["public"],
          scopes_supported: ["openid", "email", "profile"],
          token_endpoint_auth_methods_supported: ["none"],
          id_token_signing_alg_values_supported: ["RS256"],
          code_challenge_methods_supported: ["S256"],
        });
      });

      app.get("/oidc/keys", async (_request, response) => {
        const jwk = await exportJWK((await keys).publicKey);
        response.json({ keys: [{ ...jwk, kid: keyId, alg: "RS256", use: "sig" }] });
      });

      app.get(authorizePaths, (request, response) => {
        const asked = textsOf(request.query);
        if (refused(response, asked)) return;
        show(response, 200, authorizationPage(carriedIn(asked), asked.login_hint ?? ""));
      });

      app.post(authorizePaths, async (request, response) => {
        // `email` and `answer` belong to the form; the rest is the authorization request again. It
        // has been through the browser, so it is checked anew.
        const { email = "", answer, ...asked } = textsOf(request.body);
        if (refused(response, asked)) return;
        // Comes before the check of the address, because Cancel may send the form with an empty
        // one.
        if (answer !== "allow") return leave(response, asked, { error: "access_denied" });
        const address = email.trim().toLowerCase();
        if (!/^[^@\s]+@[^@\s]+\.[^@\s]+$/.test(address)) {
          return show(
            response,
            400,
            authorizationPage(
              carriedIn(asked),
              email,
              "Please enter a whole e-mail address, such as anna@clinic.example.",
            ),
          );
        }
        const grant = grantFor(asked, address, originOf(request));
        leave(
          response,
          asked,
          asked.response_type === "id_token"
            ? { id_token: await idToken(grant) }
            : { code: codeFor(grant) },
        );
      });

      app.post(tokenPaths, async (request, response) => {
        const asked = textsOf(request.body);
        response.set("Cache-Control", "no-store");
        if (asked.grant_type !== "authorization_code") {
          response.status(400).json({ error: "unsupported_grant_type" });
          return;
        }
        // Behaves like providers that require a secret from web apps.
        if (request.path.startsWith("/oidc") && leadsToThisMachine(asked.redirect_uri ?? "")) {
          // Returns before the code is looked up, so the code isn't used up. A web page can ask
          // for `response_type=id_token` instead.
          response
            .status(400)
            .json({ error: "invalid_request", error_description: "client_secret is missing." });
          return;
        }
        const grant = grants.get(asked.code ?? "");
        // A code can only be used once, even if that fails.
        grants.delete(asked.code ?? "");
        // Ties the code to the request that it was given for. The app reveals the verifier only
        // now, and its hash has to equal the challenge that was sent at the start.
        const fits =
          grant &&
          grant.expires >= Date.now() &&
          grant.clientId === asked.client_id &&
          grant.redirectUri === asked.redirect_uri &&
          grant.challenge === sha256(asked.code_verifier ?? "");
        if (!fits) {
          response.status(400).json({ error: "invalid_grant" });
          return;
        }
        // The access token is random text that isn't stored anywhere, so `verify` accepts just the
        // ID token.
        response.json({
          id_token: await idToken(grant),
          access_token: randomBytes(24).toString("base64url"),
          token_type: "Bearer",
          expires_in: 3600,
        });
      });
    },

    async verify(token) {
      try {
        // With a fixed algorithm, the token's header can't choose another one. `exp` is required
        // because a token without it would otherwise pass as one that doesn't expire.
        const { payload } = await jwtVerify(token, (await keys).publicKey, {
          algorithms: ["RS256"],
          requiredClaims: ["exp"],
        });
        return typeof payload.email === "string" && payload.sub
          ? { email: payload.email, sub: payload.sub }
          : undefined;
      } catch {
        // A wrong signature, an expired token and text that is no JWT end here alike, so callers
        // have one outcome to handle.
        return undefined;
      }
    },

    // Drops the open codes but keeps the key pair, so ID tokens that were already issued stay
    // valid until they expire.
    reset: () => grants.clear(),
  };
}
