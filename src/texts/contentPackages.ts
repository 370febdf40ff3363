import type { ContentHighlight, PublicPackage } from "#/services/records";

/** Old keys, with the key that replaces them. */
const keyAliases: Partial<Record<string, string>> = { "md-free": "md", "md-paid": "md" };

export function normalizePublicPackageKey(key: string | undefined | null): string | undefined {
  if (!key) return undefined;
  return (Object.hasOwn(keyAliases, key) && keyAliases[key]) || key;
}

function normalizePublicPackageKeys(keys: readonly (string | undefined | null)[]): string[] {
  const normalized = new Set<string>();
  for (const key of keys) {
    const known = normalizePublicPackageKey(key);
    if (known) normalized.add(known);
  }
  return [...normalized];
}

/** Converts a selection to the text that is stored. */
export const serializeEnabledPackageKeys = (keys: readonly string[]): string =>
  normalizePublicPackageKeys(keys)
    .sort((a, b) => a.localeCompare(b))
    .join(",");

/** Reads a stored selection: a JSON list, or keys separated by commas. */
export function parseSelectedPackageKeysValue(value: string | undefined | null): string[] {
  if (!value) return [];
  try {
    const parsed: unknown = JSON.parse(value);
    if (Array.isArray(parsed))
      return normalizePublicPackageKeys(parsed.filter((key) => typeof key === "string"));
  } catch {
    // Separated by commas.
  }
  return normalizePublicPackageKeys(value.split(",").map((part) => part.trim()));
}

export const getPublicPackageDisplayName = ({ displayName, name }: PublicPackage): string =>
  displayName?.trim() || name;

export function sortPackageKeys(
  keys: readonly string[],
  publicPackages: readonly PublicPackage[] = [],
): string[] {
  const orders = new Map<string | undefined, number | undefined>();
  for (const { name, sortOrder } of publicPackages)
    orders.set(normalizePublicPackageKey(name), sortOrder ?? undefined);
  const orderOf = (key: string) => orders.get(key) ?? Number.POSITIVE_INFINITY;
  return normalizePublicPackageKeys(keys).sort((a, b) => {
    const [orderA, orderB] = [orderOf(a), orderOf(b)];
    return orderA === orderB ? a.localeCompare(b) : orderA - orderB;
  });
}

/** Keeps the keys of public packages, or all keys while the packages are unknown. */
export function filterKnownPackageKeys(
  keys: readonly string[],
  publicPackages: readonly PublicPackage[] = [],
): string[] {
  const normalized = normalizePublicPackageKeys(keys);
  if (publicPackages.length === 0) return normalized;
  const known = new Set(publicPackages.map(({ name }) => normalizePublicPackageKey(name)));
  return normalized.filter((key) => known.has(key));
}

function getDefaultSelectedPublicPackageNames(
  publicPackages: readonly PublicPackage[] = [],
): string[] {
  const marked = publicPackages.filter((publicPackage) => publicPackage.isDefaultSelected);
  return normalizePublicPackageKeys(
    (marked.length > 0 ? marked : publicPackages).map(({ name }) => name),
  );
}

/** Gives the active packages: the organization's, else the user's, else the defaults. An empty selection counts. */
export function resolveEffectivePackageKeys(choice: {
  publicPackages: readonly PublicPackage[];
  selectedPackageKeys: readonly string[] | null;
  organizationSelectedPackageKeys: readonly string[] | null;
}): string[] {
  const chosen = choice.organizationSelectedPackageKeys ?? choice.selectedPackageKeys;
  return chosen
    ? sortPackageKeys(filterKnownPackageKeys(chosen, choice.publicPackages), choice.publicPackages)
    : getDefaultSelectedPublicPackageNames(choice.publicPackages);
}

/** Adds the items' packages to the known ones. Items without packages get no entry. */
export function collectPackageMembershipById(
  items: readonly { id: number; packages?: string[] | null }[] = [],
  previous: Record<number, string[]> = {},
): Record<number, string[]> {
  const membership = { ...previous };
  for (const { id, packages } of items) {
    const keys = normalizePublicPackageKeys(packages ?? []);
    if (keys.length > 0) membership[id] = [...new Set([...(membership[id] ?? []), ...keys])];
  }
  return membership;
}

/** Merges lists of highlights. Of several records with the same id, the newest is kept. */
export function mergeContentHighlightsById(
  batches: readonly (readonly ContentHighlight[])[] = [],
  existing: readonly ContentHighlight[] = [],
): ContentHighlight[] {
  const byId = new Map<number, ContentHighlight>();
  for (const highlight of batches.flat()) byId.set(highlight.id, highlight);
  for (const highlight of existing) if (!byId.has(highlight.id)) byId.set(highlight.id, highlight);
  return [...byId.values()];
}
