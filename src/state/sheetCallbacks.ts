import type { Culture } from "#/services/records";
import { useWatched, Watched } from "#/platform/Watched";

/** Whom a sheet tells of its answer. Kept beside the store, which holds only what can be written down. */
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

/** Takes the callbacks out of what the opener of a sheet passes, and gives the rest. */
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

/** For the sheet itself, while it is open. */
export const useSheetCallbacks = <Name extends keyof SheetCallbacks>(
  sheet: Name,
): Partial<SheetCallbacks[Name]> => useWatched(known, (all) => all[sheet]) ?? {};
