/*
 * Draws a button that ends a task, pinned above the safe area, and removes it while the keyboard
 * is open. The hook below turns keyboard events into the boolean that controls this.
 */
import { useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { keyboard } from "#/platform/keyboard";
import { target } from "#/platform/target";
import { useAppText } from "#/texts/appText";

/**
 * Starts with false, so a keyboard that is already open at mounting goes unnoticed until its next
 * event.
 */
function useIsKeyboardShown(): boolean {
  const [isShown, setIsShown] = useState(false);
  // What subscribe returns serves as the effect's cleanup. The empty dependency list keeps one
  // subscription for the component's lifetime.
  useEffect(() => {
    const show = () => setIsShown(true);
    const hide = () => setIsShown(false);
    // Only iOS tells beforehand.
    return keyboard.subscribe(
      target === "ios"
        ? { onWillShow: show, onWillHide: hide }
        : { onDidShow: show, onDidHide: hide },
    );
  }, []);
  return isShown;
}

/** Ends the adding of phrases. The keyboard leaves no room for it. */
export function DoneFooter({ onDone }: { onDone: () => void }) {
  const isKeyboardShown = useIsKeyboardShown();
  const { bottom } = useSafeAreaInsets();
  const { button } = useColorTheme("playlist");
  const done = useAppText("done");
  if (isKeyboardShown) return null;
  // The inset is added to the fixed distance: with a bottom inset of 34 the padding is 50.
  return (
    <View style={[styles.footer, { paddingBottom: 16 + bottom }]}>
      <CallToActionButton
        text={done}
        accessibilityLabel={done}
        colorTheme={button}
        onPress={onDone}
      />
    </View>
  );
}

const styles = StyleSheet.create({ footer: { alignItems: "center", paddingTop: 16 } });
