import { useSyncExternalStore } from "react";
import { selectTargetLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectTranslations } from "./translationsSection";

/** Languages whose phrases couldn't be fetched. They are asked for again, but nobody has to wait for that. */
const failed = new Set<string>();
const listeners = new Set<() => void>();

export function tellPhrasesFetched(culture: string, isThere: boolean): void {
  if (isThere) failed.delete(culture);
  else failed.add(culture);
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/**
 * Whether the phrases in the patient's language are still on their way, from the device or the backend.
 * Until then nobody knows which ones people have translated.
 */
export function useArePatientPhrasesAwaited(): boolean {
  const culture = useAppSelector(selectTargetLanguage)?.languageCode ?? "";
  const areThere = useAppSelector((state) => selectTranslations(state)[culture] !== undefined);
  const hasFailed = useSyncExternalStore(subscribe, () => failed.has(culture));
  return culture !== "" && !areThere && !hasFailed;
}
