import type { ContentHighlight, PublicPackage } from "#/services/records";
import { normalizePublicPackageKey, sortPackageKeys } from "#/texts/contentPackages";

interface Packages {
  membership: Record<number, string[]>;
  packageKeys: readonly string[];
  publicPackages: readonly PublicPackage[];
}

/** The names of a highlight's packages. Empty if only one package is active. */
export function getPackageDisplayNamesForHighlight(
  highlight: ContentHighlight,
  { membership, packageKeys, publicPackages }: Packages,
): string[] {
  if (packageKeys.length <= 1) return [];
  const keys = membership[highlight.id] ?? highlight.packages ?? [];
  const names = new Map(
    publicPackages.map(({ name, displayName }) => [
      normalizePublicPackageKey(name),
      displayName?.trim(),
    ]),
  );
  return sortPackageKeys(keys, publicPackages).flatMap((key) => names.get(key) || []);
}
