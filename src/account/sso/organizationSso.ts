import { readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { type Answer, askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { OrganizationSsoConfig } from "#/services/records";

/** After that the user can go on with a password. */
const LONGEST_WAIT_MS = 5000;

/** The single sign-on of the organization behind an address or a domain, if it has one. */
async function discover(
  member: { email: string } | { domain: string },
): Promise<Answer<OrganizationSsoConfig | undefined>> {
  const answer = await askBackend(
    ApiEndpoints.discoverOrganizationSso(),
    readRecord<OrganizationSsoConfig>(),
    { method: Methods.POST, data: member, skipAuth: true, longestWaitMs: LONGEST_WAIT_MS },
  );
  if (!answer.ok) return answer.why === "refused" ? { ok: true, value: undefined } : answer;
  const isUsable = isOrganizationSsoConfigComplete(answer.value);
  return { ok: true, value: isUsable ? answer.value : undefined };
}
export const discoverOrganizationSsoByEmail = (email: string) => discover({ email });
export const discoverOrganizationSsoByDomain = (domain: string) => discover({ domain });

const isBlank = (text?: string | null) => !text?.trim();

/** Whether the single sign-on can be used. */
export function isOrganizationSsoConfigComplete(
  config?: OrganizationSsoConfig | null,
): config is OrganizationSsoConfig {
  if (!config?.isRegisteredDomain || !config.isEnabled) return false;
  if (isBlank(config.protocol) || isBlank(config.providerKey)) return false;
  const parameters = config.authParameters ?? {};
  if (config.protocol.trim().toLowerCase() !== "oidc") return Object.keys(parameters).length > 0;
  return !isBlank(parameters.issuer) && !isBlank(parameters.clientId);
}

/** The organization's single sign-on if it can be used. A failed request counts as none. */
export async function findUsableSso(email: string): Promise<OrganizationSsoConfig | undefined> {
  const answer = await discoverOrganizationSsoByEmail(email);
  return answer.ok ? answer.value : undefined;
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
