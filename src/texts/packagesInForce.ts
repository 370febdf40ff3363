import { createSelector } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { PhraseTranslation, PublicPackage } from "#/services/records";
import {
  filterKnownPackageKeys,
  normalizePublicPackageKey,
  parseSelectedPackageKeysValue,
  resolveEffectivePackageKeys,
  sortPackageKeys,
} from "./contentPackages";
import { selectContentGroupsState } from "./contentGroupsSection";
import { selectTranslations } from "./translationsSection";

export const selectPublicPackages = (state: RootState): PublicPackage[] =>
  state.account.publicPackages;
export const selectSelectedPackageKeys = (state: RootState): string[] | null =>
  state.account.selectedPackageKeys;
export const selectHasResolvedSelectedPackageKeysFromAccount = (state: RootState): boolean =>
  state.account.hasResolvedSelectedPackageKeysFromAccount ?? false;
export const selectHasSelectedPackageOverride = (state: RootState): boolean =>
  selectSelectedPackageKeys(state) !== null;

const sameKeys = (a: unknown, b: unknown): boolean =>
  a === b ||
  (Array.isArray(a) &&
    Array.isArray(b) &&
    a.length === b.length &&
    a.every((key, index) => key === b[index]));
const keepEqualKeys = { memoizeOptions: { resultEqualityCheck: sameKeys } };

/** The packages that the organization has set for its members, or null. */
const selectOrganizationSelectedPackageKeys = createSelector(
  [(state: RootState) => state.account.organization?.settings, selectPublicPackages],
  (settings, publicPackages): string[] | null => {
    const setting = settings?.find(({ name }) => name === "SelectedPackageKeys");
    if (!setting) return null;
    return sortPackageKeys(
      filterKnownPackageKeys(parseSelectedPackageKeysValue(setting.value), publicPackages),
      publicPackages,
    );
  },
  keepEqualKeys,
);

export const selectIsOrganizationPackageEnforced = (state: RootState): boolean =>
  selectOrganizationSelectedPackageKeys(state) !== null;

/** Whether no packages are known yet, and none were chosen. */
export const selectArePackagesUnknown = (state: RootState): boolean =>
  selectPublicPackages(state).length === 0 &&
  !selectHasSelectedPackageOverride(state) &&
  !selectIsOrganizationPackageEnforced(state);

/** The packages of the loaded content. */
const selectNamedPackageKeys = createSelector(
  [selectTranslations, (state: RootState) => selectContentGroupsState(state).packageMembershipById],
  (translations, membership): string[] => {
    const keys = new Set(Object.values(membership).flat());
    for (const phrases of Object.values(translations))
      for (const { packages } of phrases) for (const key of packages ?? []) keys.add(key);
    return sortPackageKeys([...keys]);
  },
);

/**
 * The active packages. While they are unknown, all packages of the content, which is then shown without waiting.
 * Gives the same list as long as its keys stay the same.
 */
export const selectEffectivePackageKeys = createSelector(
  [
    selectPublicPackages,
    selectSelectedPackageKeys,
    selectOrganizationSelectedPackageKeys,
    (state: RootState) =>
      selectArePackagesUnknown(state) ? selectNamedPackageKeys(state) : undefined,
  ],
  (
    publicPackages,
    selectedPackageKeys,
    organizationSelectedPackageKeys,
    namedPackageKeys,
  ): string[] =>
    namedPackageKeys ??
    resolveEffectivePackageKeys({
      publicPackages,
      selectedPackageKeys,
      organizationSelectedPackageKeys,
    }),
  keepEqualKeys,
);

const everything: string[] = [];

/** The packages for requests of content. */
export const selectPackageKeysToAskFor = (state: RootState): string[] =>
  selectArePackagesUnknown(state) ? everything : selectEffectivePackageKeys(state);

/** Whether a phrase belongs to an active package. Phrases without packages are always visible. */
export const isSourceLabelVisible = (
  phrase: PhraseTranslation,
  effectivePackageKeys: readonly string[],
): boolean =>
  !phrase.packages?.length ||
  phrase.packages.some((key) =>
    effectivePackageKeys.includes(normalizePublicPackageKey(key) ?? ""),
  );

const noIds: number[] = [];
// Cached for each list, since several languages are used at the same time.
const visibleIds = new WeakMap<
  readonly PhraseTranslation[],
  { keys: readonly string[]; ids: number[] }
>();

/** The ids of a culture's phrases that belong to the active packages. */
export function selectVisibleLabelIdsForCulture(
  state: RootState,
  culture: string | undefined,
): number[] {
  const phrases = culture ? selectTranslations(state)[culture] : undefined;
  if (!phrases) return noIds;
  const keys = selectEffectivePackageKeys(state);
  const known = visibleIds.get(phrases);
  if (known?.keys === keys) return known.ids;
  const ids = phrases.filter((phrase) => isSourceLabelVisible(phrase, keys)).map(({ id }) => id);
  visibleIds.set(phrases, { keys, ids });
  return ids;
}
