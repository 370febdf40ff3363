import { useMemo, useState } from "react";
import {
  applyFilterPills,
  type FilterPillDefinitions,
  getAvailableFilterPills,
} from "./filterPillRules";

/** Filters a collection by the pills that the user has selected. */
export function useFilterPills<Item>(pillDefinitions: FilterPillDefinitions<Item>, items: Item[]) {
  const [selectedPillKeys, setSelectedPillKeys] = useState<string[]>([]);
  const shown = useMemo(
    () => applyFilterPills(pillDefinitions, selectedPillKeys, items),
    [pillDefinitions, selectedPillKeys, items],
  );
  const offered = getAvailableFilterPills(pillDefinitions, shown);
  const isNarrowed = selectedPillKeys.length > 0;
  return {
    shown,
    /** A single pill would match all items, so its label is shown as text instead. */
    onlyLabel: !isNarrowed && offered.length === 1 ? offered[0]?.label : undefined,
    hasPills: isNarrowed || offered.length > 1,
    clearPills: () => setSelectedPillKeys([]),
    /** For `FilterPills`. */
    pillRow: { pillDefinitions, collectionToFilter: shown, selectedPillKeys, setSelectedPillKeys },
  };
}
