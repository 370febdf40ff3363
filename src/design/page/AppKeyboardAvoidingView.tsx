import type { ReactNode } from "react";
import { KeyboardAvoidingView, Platform, StyleSheet } from "react-native";
import { useSafeHeaderHeight } from "#/design/headers/useSafeHeaderHeight";

interface AppKeyboardAvoidingViewProps {
  children: ReactNode;
  keyboardVerticalOffset?: number;
}

/** Keeps a form's fields above the keyboard. Browsers do that by themselves. */
export function AppKeyboardAvoidingView({
  children,
  keyboardVerticalOffset,
}: AppKeyboardAvoidingViewProps) {
  const headerHeight = useSafeHeaderHeight();
  if (Platform.OS === "web") return children;
  return (
    <KeyboardAvoidingView
      style={styles.frame}
      behavior={Platform.OS === "ios" ? "padding" : "height"}
      keyboardVerticalOffset={keyboardVerticalOffset ?? headerHeight}
    >
      {children}
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({ frame: { flex: 1 } });
