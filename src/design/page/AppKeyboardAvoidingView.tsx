import { type ReactNode, useEffect, useState } from "react";
import { Keyboard, KeyboardAvoidingView, Platform, StyleSheet, View } from "react-native";
import { useSafeHeaderHeight } from "#/design/headers/useSafeHeaderHeight";

interface AppKeyboardAvoidingViewProps {
  children: ReactNode;
  /** Where the view's parent begins, counted from the top of the window. Below the stack's header if not given. */
  keyboardVerticalOffset?: number;
}

/** Keeps a form's fields above the keyboard. In browsers the whole page ends there. */
export function AppKeyboardAvoidingView({
  children,
  keyboardVerticalOffset,
}: AppKeyboardAvoidingViewProps) {
  const headerHeight = useSafeHeaderHeight();
  const offset = keyboardVerticalOffset ?? headerHeight;
  if (Platform.OS === "web") return children;
  if (Platform.OS === "android") return <AndroidFrame offset={offset}>{children}</AndroidFrame>;
  return (
    <KeyboardAvoidingView style={styles.frame} behavior="padding" keyboardVerticalOffset={offset}>
      {children}
    </KeyboardAvoidingView>
  );
}

/** React Native's own view doesn't know of a keyboard that stayed from the screen before. */
function AndroidFrame({ offset, children }: { offset: number; children: ReactNode }) {
  const [keyboardTop, setKeyboardTop] = useState(() => Keyboard.metrics()?.screenY);
  const [lowerEnd, setLowerEnd] = useState(0);
  useEffect(() => {
    const listeners = [
      Keyboard.addListener("keyboardDidShow", ({ endCoordinates }) =>
        setKeyboardTop(endCoordinates.screenY),
      ),
      Keyboard.addListener("keyboardDidHide", () => setKeyboardTop(undefined)),
    ];
    return () => {
      for (const listener of listeners) listener.remove();
    };
  }, []);
  const covered = keyboardTop === undefined ? 0 : Math.max(0, offset + lowerEnd - keyboardTop);
  return (
    <View
      style={[styles.frame, { paddingBottom: covered }]}
      onLayout={({ nativeEvent: { layout } }) => setLowerEnd(layout.y + layout.height)}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ frame: { flex: 1 } });
