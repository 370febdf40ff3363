import { StackActions, useNavigation } from "@react-navigation/native";
import { useEffect, useState } from "react";
import { LoadingScreen } from "#/design/states/LoadingScreen";
import { NotFound } from "#/design/states/NotFound";
import { openInTab } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";

/** A screen that closes because its playlist was removed is still seen for a moment. */
const SETTLING_MS = 1000;

/** Shown instead of a playlist or group that is still loading or no longer exists. */
export function MissingContent({ areAllKnown }: { areAllKnown: boolean }) {
  const navigation = useNavigation<AppNavigation>();
  const [isGone, setIsGone] = useState(false);
  // If it was removed while the user was in another tab, the tab returns to its first screen without an error.
  const [wasOutOfSight] = useState(() => !navigation.isFocused());
  const isLeftOver = areAllKnown && wasOutOfSight;
  useEffect(() => {
    if (isLeftOver) navigation.dispatch(StackActions.popToTop());
  }, [isLeftOver, navigation]);
  useEffect(() => {
    const settling = setTimeout(() => setIsGone(areAllKnown), SETTLING_MS);
    return () => clearTimeout(settling);
  }, [areAllKnown]);
  if (!isGone) return <LoadingScreen />;
  return <NotFound onHome={() => openInTab(navigation, Tabs.TabHome, Routes.Dashboard)} />;
}
