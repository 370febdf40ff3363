import { selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectPhrase } from "#/texts/translationsSection";

/** What a phrase says in the user's language. */
export const usePhraseSourceTranslation = (phraseId: number | undefined): string | undefined =>
  useAppSelector((state) =>
    phraseId === undefined
      ? undefined
      : selectPhrase(state, selectUserLocale(state), phraseId)?.variants[0]?.text,
  );
