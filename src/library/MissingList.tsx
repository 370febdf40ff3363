import { useNavigation } from "@react-navigation/native";
import { useEffect, useState } from "react";
import type { RootState } from "#/core/store";
import { LoadingScreen } from "#/design/states/LoadingScreen";
import { NotFound } from "#/design/states/NotFound";
import { selectCurrentClinic } from "#/organization/accountSection";
import { openInTab } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import { useAppSelector } from "#/state/storeAccess";
import { selectContentGroupsState } from "#/texts/contentGroupsSection";

/** A screen that closes because its playlist was removed is still seen for a moment. */
const SETTLING_MS = 1000;

function selectAreGroupsKnown(state: RootState): boolean {
  const { isDataLoading, normalizedContentGroups } = selectContentGroupsState(state);
  return !isDataLoading && Object.keys(normalizedContentGroups).length > 0;
}

function selectArePlaylistsKnown(state: RootState): boolean {
  const { playlists } = state.entities;
  const clinicId = selectCurrentClinic(state)?.id;
  const isOfClinic = clinicId === undefined || playlists.clinicPlaylistsOwner === clinicId;
  return (
    !!playlists.arePersonalPlaylistsKnown &&
    !playlists.isFetchingPersonalPlaylists &&
    !playlists.isFetchingClinicPlaylists &&
    isOfClinic
  );
}

/** In place of a list that isn't there: it may still be on its way, or somebody has removed it since its address was kept. */
export function MissingList({ of }: { of: "contentGroups" | "playlists" }) {
  const navigation = useNavigation<AppNavigation>();
  const areAllKnown = useAppSelector(
    of === "playlists" ? selectArePlaylistsKnown : selectAreGroupsKnown,
  );
  const [isGone, setIsGone] = useState(false);
  useEffect(() => {
    const settling = setTimeout(() => setIsGone(areAllKnown), SETTLING_MS);
    return () => clearTimeout(settling);
  }, [areAllKnown]);
  if (!isGone) return <LoadingScreen />;
  return <NotFound onHome={() => openInTab(navigation, Tabs.TabHome, Routes.Dashboard)} />;
}
