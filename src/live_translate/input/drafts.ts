import { keepInTab, recallFromTab } from "#/state/keptInTab";

type Draft = [cycleId: number | undefined, text: string];

const KEY = "drafts";
const MOST_KEPT = 10;

const recall = () => recallFromTab<Draft[]>(KEY) ?? [];
const recallOthers = (cycleId: number | undefined) =>
  recall().filter(([known]) => known !== cycleId);

/** What stands on an input screen is still there after a reload. */
export const keepDraft = (cycleId: number | undefined, text: string): void =>
  keepInTab(KEY, [...recallOthers(cycleId), [cycleId, text]].slice(-MOST_KEPT));

/** Whoever closes the screen has done with it; the next one may have the same number. */
export const forgetDraft = (cycleId: number | undefined): void =>
  keepInTab(KEY, recallOthers(cycleId));

export const recallDraft = (cycleId: number | undefined): string | undefined =>
  recall().find(([known]) => known === cycleId)?.[1];
