import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi, Methods } from "#/services/backendClient";
import type { OrganizationSsoConfig } from "#/services/records";

type Member = { email: string } | { domain: string };

/** How the organization behind an address or a domain signs in; nothing when it has no way of its own. */
async function discover(member: Member): Promise<OrganizationSsoConfig | undefined> {
  const response = await callLmrApi(ApiEndpoints.discoverOrganizationSso(), {
    method: Methods.POST,
    data: member,
    skipAuth: true,
  });
  return response.ok ? ((await response.json()) as OrganizationSsoConfig) : undefined;
}
export const discoverOrganizationSsoByEmail = (email: string) => discover({ email });
export const discoverOrganizationSsoByDomain = (domain: string) => discover({ domain });

function authenticate(member: Member, idToken: string): Promise<Response> {
  return callLmrApi(ApiEndpoints.authenticateOrganizationSso(), {
    method: Methods.POST,
    data: { ...member, token: idToken },
    skipAuth: true,
  });
}
export const authenticateOrganizationSso = (email: string, idToken: string) =>
  authenticate({ email }, idToken);
export const authenticateOrganizationSsoByDomain = (domain: string, idToken: string) =>
  authenticate({ domain }, idToken);

const isBlank = (text?: string | null) => !text?.trim();

/** Whether what was discovered can be used. */
export function isOrganizationSsoConfigComplete(
  config?: OrganizationSsoConfig | null,
): config is OrganizationSsoConfig {
  if (!config?.isRegisteredDomain || !config.isEnabled) return false;
  if (isBlank(config.protocol) || isBlank(config.providerKey)) return false;
  const parameters = config.authParameters ?? {};
  if (config.protocol.trim().toLowerCase() !== "oidc") return Object.keys(parameters).length > 0;
  return !isBlank(parameters.issuer) && !isBlank(parameters.clientId);
}

/** The configuration behind an address, or nothing, also when asking fails. */
export async function findUsableSso(email: string): Promise<OrganizationSsoConfig | undefined> {
  try {
    const config = await discoverOrganizationSsoByEmail(email);
    return isOrganizationSsoConfigComplete(config) ? config : undefined;
  } catch {
    return undefined;
  }
}

const defaultScopes = ["openid", "email", "profile"];

export function parseScopes(text?: string | null): string[] {
  const scopes = (text ?? "").split(/[\s,]+/).filter((scope) => scope);
  return scopes.length > 0 ? scopes : defaultScopes;
}

/** What the organization's sign-in button needs; nothing for protocols that it doesn't speak. */
export function getOidcSettings(config?: OrganizationSsoConfig) {
  const { issuer, clientId, scopes } = config?.authParameters ?? {};
  if (!issuer?.trim() || !clientId?.trim()) return undefined;
  return { issuer: issuer.trim(), clientId: clientId.trim(), scopes: scopes?.trim() };
}

/** Management systems hold the domain with or without its "@". */
export function normalizeManagedSsoDomain(text?: string): string | undefined {
  return text?.trim().replace(/^@+/, "").toLowerCase() || undefined;
}
