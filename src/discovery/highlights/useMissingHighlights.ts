import { useFocusEffect } from "@react-navigation/native";
import { useCallback } from "react";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import type { RootState } from "#/state/RootState";
import { selectActiveCulture } from "#/texts/activeCulture";
import { fetchContentHighlights } from "../contentHighlightSection";

/** Whether the first fetch has failed, so that there are no highlights at all. */
const selectAreHighlightsMissing = ({ contentHighlight }: RootState): boolean =>
  !contentHighlight.isFetching && contentHighlight.startDate === "";

function fetchHighlights(): void {
  const { dispatch, getState } = getStore();
  dispatch(fetchContentHighlights({ cultureCode: selectActiveCulture(getState()) }));
}

/** Repeats a failed fetch of the highlights whenever the screen gets the focus. */
export function useMissingHighlights() {
  useFocusEffect(
    useCallback(() => {
      if (selectAreHighlightsMissing(getStore().getState())) fetchHighlights();
    }, []),
  );
  return { areMissing: useAppSelector(selectAreHighlightsMissing), fetchHighlights };
}
