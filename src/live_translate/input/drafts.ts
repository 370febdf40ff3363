import { keepInTab, recallFromTab } from "#/state/keptInTab";

type Draft = [cycleId: number | undefined, text: string];

const KEY = "drafts";
const MOST_KEPT = 10;

const recall = () => recallFromTab<Draft[]>(KEY) ?? [];

/** What stands on an input screen is still there after a reload. */
export function keepDraft(cycleId: number | undefined, text: string): void {
  const others = recall().filter(([known]) => known !== cycleId);
  keepInTab(KEY, [...others, [cycleId, text]].slice(-MOST_KEPT));
}

export const recallDraft = (cycleId: number | undefined): string | undefined =>
  recall().find(([known]) => known === cycleId)?.[1];
