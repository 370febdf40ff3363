import { useEffect } from "react";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  getCachedContentGroups,
  selectContentGroupsState,
  setFilteredContentGroups,
  setNormalizedContentGroups,
} from "./contentGroupsSection";
import { projectContentGroups } from "./contentProjection";
import { selectEffectivePackageKeys, selectVisibleLabelIdsForCulture } from "./packagesInForce";

/** Updates the visible content groups when the language, the packages or the phrases change. */
export function ContentGroupsDataHandler(): null {
  const dispatch = useAppDispatch();
  const userLocale = useAppSelector(selectUserLocale);
  const effectivePackageKeys = useAppSelector(selectEffectivePackageKeys);
  const visibleLabelIds = useAppSelector((state) =>
    selectVisibleLabelIdsForCulture(state, selectUserLocale(state)),
  );
  const membership = useAppSelector(
    (state) => selectContentGroupsState(state).packageMembershipById,
  );
  const contentGroups = useAppSelector((state) => {
    const section = selectContentGroupsState(state);
    const culture = selectUserLocale(state);
    return culture
      ? getCachedContentGroups(section.contentGroups, culture, section.countryCode)
      : undefined;
  });

  useEffect(() => {
    if (!userLocale || !contentGroups) return;
    const { filteredContentGroups, normalizedContentGroups } = projectContentGroups({
      contentGroups,
      contentGroupPackageMembershipById: membership,
      effectivePackageKeys,
      visibleLabelIds,
    });
    dispatch(setFilteredContentGroups({ filteredContentGroups }));
    dispatch(setNormalizedContentGroups({ normalizedContentGroups }));
  }, [dispatch, userLocale, contentGroups, membership, effectivePackageKeys, visibleLabelIds]);

  return null;
}
