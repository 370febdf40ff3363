import { useEffect, useState } from "react";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { selectEffectivePackageKeys } from "#/texts/packagesInForce";
import { OlderHighlights } from "./OlderHighlights";

/** Loads older highlights while the feed is scrolled. */
export function useOlderContentHighlights() {
  const culture = useAppSelector(selectUserLocale);
  const packageKeys = useAppSelector(selectEffectivePackageKeys);
  const isFetching = useAppSelector((state) => state.contentHighlight.isFetching);
  const [progress, setProgress] = useState({ isLoading: false, hasError: false });
  const [older] = useState(() => new OlderHighlights(getStore(), setProgress));
  useEffect(() => () => older.restart(), [older, culture, packageKeys, isFetching]);
  return {
    loadMore: older.loadMore,
    retry: older.retry,
    ...progress,
    /** More can only be loaded once this is over. */
    isBusy: isFetching || progress.isLoading,
  };
}
