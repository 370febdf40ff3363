import { useEffect } from "react";
import { StyleSheet, View } from "react-native";
import { AppTextHeaderBold } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { setAppFinishedLoading } from "./state/uiSection";
import { useAppDispatch } from "./state/storeAccess";

/** Stands where the navigation will. */
export function FirstScreen() {
  const dispatch = useAppDispatch();
  useEffect(() => {
    dispatch(setAppFinishedLoading());
  }, [dispatch]);
  return (
    <View style={styles.page}>
      <AppTextHeaderBold>Lumaro</AppTextHeaderBold>
    </View>
  );
}

const styles = StyleSheet.create({
  page: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    backgroundColor: atomColors.N10White,
  },
});
