/*
 * Keeps the screen on under one tag, which both calls must share, and turns a rejection into
 * false.
 */
import { activateKeepAwakeAsync, deactivateKeepAwake } from "expo-keep-awake";
import type { KeepAwake } from "./types";

const TAG = "lumaro";

const succeeded = (step: Promise<void>) =>
  step.then(
    () => true,
    () => false,
  );

export const keepAwake = {
  activate: () => succeeded(activateKeepAwakeAsync(TAG)),
  deactivate: () => succeeded(deactivateKeepAwake(TAG)),
} satisfies KeepAwake;
