import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { AppKeyboardAvoidingView } from "#/design/headers/AppKeyboardAvoidingView";
import { FormScrollView } from "#/design/headers/FormScrollView";
import { atomColors } from "#/design/tokens/atomColors";

interface FormPageProps {
  children: ReactNode;
  /** Kept at the lower end of the page. */
  footer?: ReactNode;
}

/** The page of every form in which users sign in or up: a column that stays clear of the keyboard. */
export function FormPage({ children, footer }: FormPageProps) {
  const { bottom } = useSafeAreaInsets();
  return (
    <AppKeyboardAvoidingView>
      <FormScrollView
        style={styles.page}
        contentContainerStyle={[styles.content, { paddingBottom: bottom + 24 }]}
      >
        <View style={styles.column}>{children}</View>
        {footer}
      </FormScrollView>
    </AppKeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: atomColors.N10White },
  content: {
    flexGrow: 1,
    justifyContent: "space-between",
    paddingHorizontal: 30,
    paddingTop: 24,
  },
  column: { width: "100%", maxWidth: 500, alignSelf: "center" },
});
