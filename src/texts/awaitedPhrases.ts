import { selectTargetLanguage, selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useWatched, Watched } from "#/platform/Watched";
import { selectTranslations } from "./translationsSection";

/** Languages whose phrases couldn't be fetched. The requests are repeated, but screens don't wait for them. */
const failed = new Watched<readonly string[]>([]);

export function tellPhrasesFetched(culture: string, isThere: boolean): void {
  const others = failed.get().filter((known) => known !== culture);
  failed.set(isThere ? others : [...others, culture]);
}

/** Called at a sign-out, so that screens wait for the next user's phrases. */
export const forgetFailedPhrases = (): void => failed.set([]);

/** Whether phrases are still being loaded. Those in the patient's language are needed to know which are verified. */
export function useArePhrasesAwaited(): boolean {
  const ownCulture = useAppSelector(selectUserLanguage)?.languageCode ?? "";
  const culture = useAppSelector(selectTargetLanguage)?.languageCode ?? "";
  const areOwnThere = useAppSelector((state) => ownCulture in selectTranslations(state));
  const areThere = useAppSelector((state) => culture in selectTranslations(state));
  const hasFailed = useWatched(failed, (cultures) => cultures.includes(culture));
  return !areOwnThere || (culture !== "" && !areThere && !hasFailed);
}
