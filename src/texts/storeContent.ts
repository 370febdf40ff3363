import type { RootState } from "#/state/RootState";
import { getStore } from "#/state/storeHandle";
import type { AppText, ContentGroup, Language, PhraseTranslation } from "#/services/records";
import { setAppTexts } from "./appTextsSection";
import {
  fetchContentGroupsError,
  getCachedContentGroups,
  selectContentGroupsState,
  setContentGroupPackageMembership,
  setContentGroups,
} from "./contentGroupsSection";
import { collectPackageMembershipById } from "./contentPackages";
import type { InCulture } from "./contentRequests";
import { getConfiguredCountryCode } from "./countryCode";
import { setLanguages } from "./languagesSection";
import { selectTranslations, setTranslations } from "./translationsSection";

// Lists that were fetched since the start, with the packages of their requests. They needn't be fetched again, unlike
// saved ones, which may be old.
const cameWith = new WeakMap<object, string>();

const describeKeys = (packageKeys: readonly string[]) => packageKeys.join(",");

/** Also stores an empty list under the requested culture, so that its texts aren't fetched again. */
export function storeAppTexts({ culture, list }: InCulture<AppText>, asked = culture): void {
  const { dispatch } = getStore();
  dispatch(setAppTexts({ culture, appTexts: list }));
  if (asked !== culture) dispatch(setAppTexts({ culture: asked, appTexts: [] }));
}

export function storeLanguages({ culture, list }: InCulture<Language>): void {
  getStore().dispatch(setLanguages({ culture, languages: list }));
}

export function storePhrases({ culture, list }: InCulture<PhraseTranslation>): void {
  const { dispatch, getState } = getStore();
  dispatch(setTranslations({ culture, translations: list }));
  const stored = selectTranslations(getState())[culture];
  if (stored) cameWith.set(stored, "");
}

export function storeContentGroups(
  { culture, list }: InCulture<ContentGroup>,
  packageKeys: readonly string[],
): void {
  const { dispatch, getState } = getStore();
  if (list.length === 0 && getStoredContentGroups(getState(), culture)?.length) {
    dispatch(fetchContentGroupsError());
    return;
  }
  const countryCode = getConfiguredCountryCode();
  dispatch(setContentGroups({ contentGroups: list, culture, countryCode }));
  dispatch(
    setContentGroupPackageMembership({ packageMembershipById: collectPackageMembershipById(list) }),
  );
  const stored = getStoredContentGroups(getState(), culture);
  if (stored) cameWith.set(stored, describeKeys(packageKeys));
}

export const getStoredContentGroups = (state: RootState, culture: string) =>
  getCachedContentGroups(
    selectContentGroupsState(state).contentGroups,
    culture,
    getConfiguredCountryCode(),
  );

/** Marks a language's phrases as being fetched, so that they aren't fetched twice. */
export function expectNewPhrases(state: RootState, culture: string): void {
  const stored = selectTranslations(state)[culture];
  if (stored) cameWith.set(stored, "");
}

export function arePhrasesNew(state: RootState, culture: string): boolean {
  const stored = selectTranslations(state)[culture];
  return stored !== undefined && cameWith.has(stored);
}

/** Whether the groups have been fetched since the start, for these packages. */
export function areContentGroupsNew(
  state: RootState,
  culture: string,
  packageKeys: readonly string[],
): boolean {
  const stored = getStoredContentGroups(state, culture);
  return stored !== undefined && cameWith.get(stored) === describeKeys(packageKeys);
}
