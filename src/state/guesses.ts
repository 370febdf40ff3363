import type { Action } from "@reduxjs/toolkit";
import type { SettingsState } from "./settingsState";

type Guess = { guessOf: keyof SettingsState };

/** Marks what the app chooses while it knows of no choice. A saved choice that comes late stands above it. */
export const asGuess = <A extends Action>(guessOf: Guess["guessOf"], action: A): A & Guess => ({
  ...action,
  guessOf,
});

export const isOutdatedGuess = (action: Action, { settings }: { settings: SettingsState }) =>
  "guessOf" in action && settings[(action as Action & Guess).guessOf] !== undefined;
