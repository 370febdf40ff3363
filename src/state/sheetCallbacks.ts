import type { Culture } from "#/services/records";
import { useWatched, Watched } from "#/platform/Watched";

/** The callbacks of sheets. They are kept outside the store, which can't hold functions. */
export interface SheetCallbacks {
  genderPickerBottomSheet: { onLanguageChanged: (success: boolean) => void; onCancel: () => void };
  languageDialectPickerBottomSheet: {
    onLanguageChanged: (success: boolean, dialect?: Culture) => void;
    onCancel: () => void;
  };
  userManagementActionsBottomSheet: {
    onActionPress: () => void;
    onResendPress?: () => void | Promise<void>;
  };
  inviteUserBottomSheet: { onInvite: (email: string) => Promise<void> };
}

const known = new Watched<Partial<SheetCallbacks>>({});

/** Stores the callbacks among a sheet's arguments, and returns the other arguments. */
export function keepCallbacks<Name extends keyof SheetCallbacks, Data extends object>(
  sheet: Name,
  names: (keyof SheetCallbacks[Name])[],
  given: Data & SheetCallbacks[Name],
): Data {
  const isCallback = (name: string) => (names as string[]).includes(name);
  const pick = (isWanted: (name: string) => boolean) =>
    Object.fromEntries(Object.entries(given).filter(([name]) => isWanted(name)));
  known.set({ ...known.get(), [sheet]: pick(isCallback) });
  return pick((name) => !isCallback(name)) as Data;
}

export const getSheetCallbacks = <Name extends keyof SheetCallbacks>(
  sheet: Name,
): Partial<SheetCallbacks[Name]> => known.get()[sheet] ?? {};

/** The callbacks of the open sheet. */
export const useSheetCallbacks = <Name extends keyof SheetCallbacks>(
  sheet: Name,
): Partial<SheetCallbacks[Name]> => useWatched(known, (all) => all[sheet]) ?? {};
