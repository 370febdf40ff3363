import { useLayoutEffect } from "react";
import { StyleSheet, View } from "react-native";
import { coveringLayers } from "#/design/overlays/covering";
import { useWatched } from "#/platform/Watched";
import { useAppDispatch } from "#/state/storeAccess";
import { setAppFinishedLoading } from "#/state/uiSection";
import { GlobalComponentsWrapper } from "./GlobalComponentsWrapper";
import { NavigatorSwitch } from "./NavigatorSwitch";

/** The last step of the start: shows the app itself. */
export function NavigationProvider() {
  const dispatch = useAppDispatch();
  // Runs before painting, so that the splash screen goes in the same frame.
  useLayoutEffect(() => {
    dispatch(setAppFinishedLoading());
  }, [dispatch]);
  const areScreensCovered = useWatched(coveringLayers) > 0;
  return (
    <>
      <View
        // Otherwise React Native removes this plain view and adds it again for each sheet, moving all views inside.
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
