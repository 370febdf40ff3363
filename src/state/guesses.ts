import type { Action } from "@reduxjs/toolkit";
import type { SettingsState } from "./settingsState";

type Guess = { guessOf: keyof SettingsState };

/** Marks a setting that the app chose by itself. If the saved state is read later, the user's own choice in it wins. */
export const asGuess = <A extends Action>(guessOf: Guess["guessOf"], action: A): A & Guess => ({
  ...action,
  guessOf,
});

export const isOutdatedGuess = (action: Action, { settings }: { settings: SettingsState }) =>
  "guessOf" in action && settings[(action as Action & Guess).guessOf] !== undefined;
