import { useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { atomColors } from "#/design/tokens/atomColors";

/** Most waits are over before a spinner would be noticed as more than a flicker. */
const CALM_MS = 250;

export function LoadingScreen() {
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsSlow(true), CALM_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View style={styles.page} aria-busy>
      {isSlow && <ActivityIndicator size="large" color={atomColors.T80LMRTealDark} />}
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
