import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { PhraseTranslation } from "#/services/records";
import { signOut } from "#/state/signOut";
import type { AppTextsState } from "./appTextsSection";
import { storeByCulture } from "./storeByCulture";

/** All phrases of each language, by culture. */
export type TranslationsState = Record<string, PhraseTranslation[]>;

const initialState: TranslationsState = {};

const section = createSlice({
  name: "translations",
  initialState,
  reducers: {
    setTranslations(
      state,
      { payload }: PayloadAction<{ culture: string; translations: PhraseTranslation[] }>,
    ) {
      // An empty list is only believed if the language had no phrases before.
      if (payload.translations.length === 0 && state[payload.culture]) return state;
      return storeByCulture(state, payload.culture, payload.translations);
    },
    fetchTranslations(_state, _action: PayloadAction<{ locale: string; retryCount?: number }>) {},
  },
  extraReducers: (builder) => builder.addCase(signOut, () => initialState),
});

export const { setTranslations, fetchTranslations } = section.actions;
export const translationsReducer = section.reducer;

export const selectTranslations = (state: RootState): TranslationsState =>
  state.entities.translations;

const noPhrases: readonly PhraseTranslation[] = Object.freeze([]);
const indexes = new WeakMap<readonly PhraseTranslation[], ReadonlyMap<number, PhraseTranslation>>();

/** Maps a list's phrases by id. Cached for each list. */
function phrasesById(
  phrases: readonly PhraseTranslation[] = noPhrases,
): ReadonlyMap<number, PhraseTranslation> {
  let index = indexes.get(phrases);
  if (!index) {
    index = new Map(phrases.map((phrase) => [phrase.id, phrase]));
    indexes.set(phrases, index);
  }
  return index;
}

/** A phrase in one language. Undefined if it has no translation. */
export function selectPhrase(
  state: RootState,
  culture: string | undefined,
  id: number,
): PhraseTranslation | undefined {
  const phrase = phrasesById(selectTranslations(state)[culture ?? ""]).get(id);
  return phrase?.variants.length ? phrase : undefined;
}

export interface UnderstandLabels {
  targetUnderstandLabel: PhraseTranslation;
  sourceUnderstandLabel: PhraseTranslation;
}

interface PhrasesInUse {
  appTexts: AppTextsState;
  userLocale: string | undefined;
  targetLocale: string | undefined;
  translations: TranslationsState;
}

/** Gives the phrase "Do you understand?" in both languages. */
export function getUnderstandLabels({
  userLocale,
  targetLocale,
  appTexts,
  translations,
}: PhrasesInUse): UnderstandLabels | undefined {
  if (!userLocale || !targetLocale) return undefined;
  const labelId = appTexts[userLocale]?.["doYouUnderstand"]?.labelId;
  if (labelId === undefined) return undefined;
  const targetUnderstandLabel = phrasesById(translations[targetLocale]).get(labelId);
  const sourceUnderstandLabel = phrasesById(translations[userLocale]).get(labelId);
  return targetUnderstandLabel && sourceUnderstandLabel
    ? { targetUnderstandLabel, sourceUnderstandLabel }
    : undefined;
}

declare module "#/state/RootState" {
  interface EntitiesState {
    translations: ReturnType<typeof translationsReducer>;
  }
}
