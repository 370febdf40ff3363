import { useNavigation } from "@react-navigation/native";
import Mic from "lucide-react-native/icons/mic";
import { Pressable, StyleSheet } from "react-native";
import type { ColorThemeType } from "#/design/themes/colorThemes";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import type { AppNavigation } from "#/routes/params";
import { GlobalRoutes } from "#/routes/routes";
import { selectTargetLanguage, selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";

export interface LiveTranslateReplyProps {
  specificColorTheme?: `${ColorThemeType}`;
  isTutorial: boolean;
  /** The phrase that is answered. */
  logProps: { labelId: number };
  /** Silences what sounds on the screen. */
  onBeforeLtReplyPress?: () => void;
}

/** Lets the patient answer a phrase in their own words. */
export function LiveTranslateReplyHoc(props: LiveTranslateReplyProps) {
  const navigation = useNavigation<AppNavigation>();
  const hasLanguages = useAppSelector(
    (state) => !!selectUserLanguage(state) && !!selectTargetLanguage(state),
  );
  const { backgroundColor, pressedBackgroundColor } = useColorTheme(
    props.specificColorTheme,
  ).liveTranslateReply;
  const label = useAppText("liveTranslate");
  if (props.isTutorial || !hasLanguages) return null;
  return (
    <Pressable
      role="button"
      aria-label={label}
      onPress={() => {
        props.onBeforeLtReplyPress?.();
        navigation.navigate(GlobalRoutes.LiveTranslateInput);
      }}
      style={({ pressed }) => [
        styles.bar,
        { backgroundColor: pressed ? pressedBackgroundColor : backgroundColor },
      ]}
    >
      <Mic width={20} height={20} color={atomColors.N10White} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  bar: {
    minHeight: MIN_PRESSABLE_SIZE,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 12,
    ...atomShadows.two,
  },
});
