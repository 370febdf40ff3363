import { useFocusEffect } from "@react-navigation/native";
import { useCallback } from "react";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import type { RootState } from "#/state/RootState";
import { selectActiveCulture } from "#/texts/activeCulture";
import { fetchContentHighlights } from "../contentHighlightSection";

/** The first fetch has failed: there is no news at all, not even a day to go back from. */
const selectAreHighlightsMissing = ({ contentHighlight }: RootState): boolean =>
  !contentHighlight.isFetching && contentHighlight.startDate === "";

function fetchHighlights(): void {
  const { dispatch, getState } = getStore();
  dispatch(fetchContentHighlights({ cultureCode: selectActiveCulture(getState()) }));
}

/** Asks again for news that couldn't be fetched, whenever the user comes back to where they are shown. */
export function useMissingHighlights() {
  useFocusEffect(
    useCallback(() => {
      if (selectAreHighlightsMissing(getStore().getState())) fetchHighlights();
    }, []),
  );
  return { areMissing: useAppSelector(selectAreHighlightsMissing), fetchHighlights };
}
