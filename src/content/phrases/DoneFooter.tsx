import { useNavigation } from "@react-navigation/native";
import { useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import type { ColorThemeType } from "#/design/themes/colorThemes";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { keyboard } from "#/platform/keyboard";
import { target } from "#/platform/target";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";

function useIsKeyboardShown(): boolean {
  const [isShown, setIsShown] = useState(keyboard.isVisible);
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

/** Ends the adding of phrases to a playlist. Hidden while the keyboard is shown, which leaves no room for it. */
export function DoneFooter({ colorTheme = "playlist" }: { colorTheme?: `${ColorThemeType}` }) {
  const navigation = useNavigation<AppNavigation>();
  const isKeyboardShown = useIsKeyboardShown();
  const { bottom } = useSafeAreaInsets();
  const { button } = useColorTheme(colorTheme);
  const done = useAppText("done");
  if (isKeyboardShown) return null;
  return (
    <View style={[styles.footer, { paddingBottom: 16 + bottom }]}>
      <CallToActionButton text={done} colorTheme={button} onPress={() => leaveScreen(navigation)} />
    </View>
  );
}

const styles = StyleSheet.create({ footer: { alignItems: "center", paddingTop: 16 } });
