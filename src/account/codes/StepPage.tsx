import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { AppKeyboardAvoidingView } from "#/design/headers/AppKeyboardAvoidingView";
import { FormScrollView } from "#/design/headers/FormScrollView";
import { useHeaderOffset } from "#/design/headers/useHeaderOffset";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";

/** The page of a form or of one step in a flow. The header's title fades in as the big one scrolls away. */
export function StepPage({ children }: { children: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  return (
    <AppKeyboardAvoidingView>
      <FormScrollView
        style={styles.page}
        contentContainerStyle={[styles.content, { paddingBottom: bottom + 60 }]}
        onScroll={useHeaderOffset()}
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
