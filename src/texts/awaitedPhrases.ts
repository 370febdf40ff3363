import { selectTargetLanguage, selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useWatched, Watched } from "#/platform/Watched";
import { selectTranslations } from "./translationsSection";

/** Languages whose phrases couldn't be fetched. That is tried again without making the user wait. */
const failed = new Watched<readonly string[]>([]);

export function tellPhrasesFetched(culture: string, isThere: boolean): void {
  const others = failed.get().filter((known) => known !== culture);
  failed.set(isThere ? others : [...others, culture]);
}

/** The next user's phrases are on their way until they fail, too. */
export const forgetFailedPhrases = (): void => failed.set([]);

/** Whether the phrases in the user's own language are there. Without them every list would look empty. */
export function useAreOwnPhrasesThere(): boolean {
  const culture = useAppSelector(selectUserLanguage)?.languageCode ?? "";
  return useAppSelector((state) => selectTranslations(state)[culture] !== undefined);
}

/**
 * Whether phrases are still being loaded. Which ones are verified is only known with those in the patient's
 * language.
 */
export function useArePhrasesAwaited(): boolean {
  const areOwnThere = useAreOwnPhrasesThere();
  const culture = useAppSelector(selectTargetLanguage)?.languageCode ?? "";
  const areThere = useAppSelector((state) => selectTranslations(state)[culture] !== undefined);
  const hasFailed = useWatched(failed, (cultures) => cultures.includes(culture));
  return !areOwnThere || (culture !== "" && !areThere && !hasFailed);
}
