/*
 * Gives loops over the pair a fixed order and each side a colour, found by the same index.
 */
import { sideButtonColors } from "#/live_translate/look/sideButtonColors";
import type { LanguageSide, SideIndex } from "#/offline/contract/labSettings";

export type LanguagePair = readonly [LanguageSide, LanguageSide];

export const bothSides: readonly SideIndex[] = [0, 1];

export const sideColors = [sideButtonColors.driver, sideButtonColors.responder] as const;
