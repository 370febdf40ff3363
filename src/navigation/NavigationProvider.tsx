import { useLayoutEffect } from "react";
import { StyleSheet, View } from "react-native";
import { coveringLayers } from "#/design/overlays/covering";
import { useWatched } from "#/platform/Watched";
import { useAppDispatch } from "#/state/storeAccess";
import { setAppFinishedLoading } from "#/state/uiSection";
import { GlobalComponentsWrapper } from "./GlobalComponentsWrapper";
import { NavigatorSwitch } from "./NavigatorSwitch";

/** The innermost step of the start: from here on the app is there. */
export function NavigationProvider() {
  const dispatch = useAppDispatch();
  // Before it is painted, so that the splash screen is gone in the same frame.
  useLayoutEffect(() => {
    dispatch(setAppFinishedLoading());
  }, [dispatch]);
  const areScreensCovered = useWatched(coveringLayers) > 0;
  return (
    <>
      <View
        // Left out for being plain, it would come and go with each sheet, and the phone move all of the screen's views.
        collapsable={false}
        style={styles.screens}
        importantForAccessibility={areScreensCovered ? "no-hide-descendants" : "auto"}
      >
        <NavigatorSwitch />
      </View>
      <GlobalComponentsWrapper />
    </>
  );
}

const styles = StyleSheet.create({ screens: { flex: 1 } });
