import { NavigationContext } from "@react-navigation/native";
import { type ReactNode, useContext, useRef } from "react";
import { type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { AppKeyboardAvoidingView } from "#/design/headers/AppKeyboardAvoidingView";
import { FormScrollView } from "#/design/headers/FormScrollView";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, headerVariables } from "#/design/tokens/sizes";

/** The page of a form or of one step in a flow. The header's title fades in as the big one scrolls away. */
export function StepPage({ children }: { children: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  const navigation = useContext(NavigationContext);
  const told = useRef(0);
  const tellHeader = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const scrollOffset = Math.min(
      Math.max(0, nativeEvent.contentOffset.y),
      headerVariables.scrollOffsetForFullTitleOpacity,
    );
    if (scrollOffset === told.current) return;
    told.current = scrollOffset;
    navigation?.setOptions({ scrollOffset });
  };
  return (
    <AppKeyboardAvoidingView>
      <FormScrollView
        style={styles.page}
        contentContainerStyle={[styles.content, { paddingBottom: bottom + 60 }]}
        onScroll={tellHeader}
      >
        <View style={styles.column}>{children}</View>
      </FormScrollView>
    </AppKeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: atomColors.N10White },
  content: { flexGrow: 1, paddingTop: 8, paddingHorizontal: designSystemSizes.layout.gutter },
  column: { width: "100%", maxWidth: 500, alignSelf: "center", gap: 20 },
});
