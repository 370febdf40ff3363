import * as oauth from "oauth4webapi";
import { randomBytes, sha256 } from "#/platform/crypto";
import { SignInError } from "./SignInError";
import type { AuthorizationRequest } from "./types";

const REQUEST_TIMEOUT_MS = 30_000;
/** Phones' clocks are often set by hand. */
const CLOCK_TOLERANCE_S = 300;

export type ProviderBrowser = {
  redirectUrl: string;
  isPage?: boolean;
  /** Opens the provider's page and resolves with the address it redirected to. Rejects when the user closed it. */
  visit(url: string, state: string): Promise<string>;
};

/** Gets an ID token, by a code with PKCE or directly, and checks its state, nonce, issuer, audience and age. */
export async function authorize(
  request: AuthorizationRequest,
  browser: ProviderBrowser,
): Promise<{ idToken: string }> {
  try {
    const server = await findServer(request);
    const client: oauth.Client = {
      client_id: request.clientId,
      [oauth.clockTolerance]: CLOCK_TOLERANCE_S,
    };
    const [state, nonce, verifier] = [randomText(), randomText(), randomText()];
    const page = new URL(server.authorization_endpoint ?? "");
    if (!isOwnPage(page, server)) throw new Error("The provider's page has no safe address");
    const isTokenAskedFor = request.givesPagesTheToken === true && browser.isPage === true;
    const values = {
      ...request.parameters,
      client_id: request.clientId,
      redirect_uri: browser.redirectUrl,
      scope: request.scopes.join(" "),
      state,
      nonce,
      ...(isTokenAskedFor
        ? { response_type: "id_token" }
        : {
            response_type: "code",
            code_challenge: await challengeOf(verifier),
            code_challenge_method: "S256",
          }),
    };
    for (const [name, value] of Object.entries(values)) page.searchParams.set(name, value);

    const answer = new URL(await browser.visit(page.href, state));
    // The library only accepts codes in a redirect, so the token is removed first.
    const idToken = isTokenAskedFor ? answer.searchParams.get("id_token") : null;
    if (isTokenAskedFor) answer.searchParams.delete("id_token");
    const code = oauth.validateAuthResponse(server, client, answer, state);
    const response = isTokenAskedFor
      ? asTokenResponse(idToken)
      : await oauth.authorizationCodeGrantRequest(
          server,
          client,
          oauth.None(),
          code,
          browser.redirectUrl,
          verifier,
          optionsFor(server.token_endpoint ?? ""),
        );
    const trusted = "issuer" in request ? server : await withIssuerOf(response, server);
    const tokens = await oauth.processAuthorizationCodeResponse(trusted, client, response, {
      expectedNonce: nonce,
      requireIdToken: true,
    });
    if (!tokens.id_token) throw new Error("No ID token");
    return { idToken: tokens.id_token };
  } catch (error) {
    if (error instanceof SignInError) throw error;
    const refused =
      error instanceof oauth.AuthorizationResponseError && error.error === "access_denied";
    throw new SignInError(refused ? "cancelled" : "failed", error);
  }
}

/**
 * Wraps the token in a response, so that the library checks it like one that came for a code. The backend checks its
 * signature.
 */
const asTokenResponse = (idToken: string | null): Response =>
  new Response(
    JSON.stringify({ access_token: "none", token_type: "Bearer", id_token: idToken ?? undefined }),
    { headers: { "Content-Type": "application/json" } },
  );

async function findServer(request: AuthorizationRequest): Promise<oauth.AuthorizationServer> {
  if ("issuer" in request) {
    const issuer = new URL(request.issuer);
    return oauth.processDiscoveryResponse(
      issuer,
      await oauth.discoveryRequest(issuer, optionsFor(issuer.href)),
    );
  }
  const { authorization, token } = request.endpoints;
  return {
    issuer: new URL(authorization).origin,
    authorization_endpoint: authorization,
    token_endpoint: token,
  };
}

/** Endpoints shared by many tenants issue tokens in each tenant's name, so any issuer on their host is accepted. */
async function withIssuerOf(
  response: Response,
  server: oauth.AuthorizationServer,
): Promise<oauth.AuthorizationServer> {
  const { id_token: token }: { id_token?: string } = await response.clone().json();
  const claims = token?.split(".")[1]?.replace(/-/g, "+").replace(/_/g, "/");
  const { iss }: { iss?: string } = claims ? JSON.parse(atob(claims)) : {};
  return iss && new URL(iss).origin === server.issuer ? { ...server, issuer: iss } : server;
}

/**
 * The provider's configuration names the page to open. A hostile one could name a script, or another provider's page,
 * to have that provider's code sent to its own token endpoint.
 */
function isOwnPage(page: URL, server: oauth.AuthorizationServer): boolean {
  const isSafe = page.protocol === "https:" || isOnThisMachine(page.href);
  const ownAddresses = [server.issuer, server.token_endpoint ?? server.issuer];
  return isSafe && ownAddresses.some((address) => new URL(address).origin === page.origin);
}

/** http is only allowed for a provider on this machine, as in development. */
function isOnThisMachine(url: string): boolean {
  const { protocol, hostname } = new URL(url);
  return protocol === "http:" && /^(localhost|127\.0\.0\.1|\[::1\])$/.test(hostname);
}

function optionsFor(url: string) {
  return {
    [oauth.allowInsecureRequests]: isOnThisMachine(url),
    [oauth.customFetch]: async (
      address: string,
      init: oauth.CustomFetchOptions<string, unknown>,
    ) => {
      const controller = new AbortController();
      const timer = setTimeout(() => controller.abort(), REQUEST_TIMEOUT_MS);
      try {
        const body = init.body === undefined ? undefined : String(init.body);
        return await fetch(address, {
          method: init.method,
          headers: init.headers,
          body,
          signal: controller.signal,
        });
      } finally {
        clearTimeout(timer);
      }
    },
  };
}

function randomText(): string {
  return base64Url(randomBytes(32));
}

async function challengeOf(verifier: string): Promise<string> {
  const digits = (await sha256(verifier)).match(/../g) ?? [];
  return base64Url(Uint8Array.from(digits, (byte) => Number.parseInt(byte, 16)));
}

function base64Url(bytes: Uint8Array): string {
  return btoa(String.fromCharCode(...bytes))
    .replace(/\+/g, "-")
    .replace(/\//g, "_")
    .replace(/=+$/, "");
}
