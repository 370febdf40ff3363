import { StyleSheet, View } from "react-native";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";

export function LibraryLoadingIndicator() {
  return (
    <View testID="library-loading" style={styles.over}>
      <ActivityIndicator size="small" />
    </View>
  );
}

const styles = StyleSheet.create({
  over: {
    ...StyleSheet.absoluteFill,
    alignItems: "center",
    justifyContent: "center",
    pointerEvents: "none",
  },
});
