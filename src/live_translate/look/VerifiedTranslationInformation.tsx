import X from "lucide-react-native/icons/x";
import { StyleSheet, View } from "react-native";
import { buttonColorSet } from "#/design/buttons/buttonStyles";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { PressableIcon } from "#/design/buttons/PressableIcon";
import { GradientScrollView } from "#/design/sheets/GradientScrollView";
import { AppTextBoldPrimary, AppTextPrimary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors as c } from "#/design/tokens/atomColors";
import { useAppText } from "#/texts/appText";

const buttonColors = buttonColorSet(
  [c.B100PrussianBlue, c.B20UranianBlue, c.B20UranianBlue],
  [c.B90LapisLazuli, c.B30LightSkyBlue, c.B30LightSkyBlue],
  [c.B90LapisLazuli, c.B10FrostBlue, c.B10FrostBlue],
);

/** Explains what a verified phrase is. */
export function VerifiedTranslationInformation({ onClose }: { onClose: () => void }) {
  const { isLowScreen } = useMediaQueries();
  const header = useAppText("liveTranslateVerifiedPhrase_informationHeader");
  const description = useAppText("liveTranslateVerifiedPhrase_informationDescription");
  const showTranslation = useAppText("liveTranslateVerifiedPhrase_showTranslation");
  const close = useAppText("accessibility_close");

  return (
    <View style={styles.side}>
      <PressableIcon
        iconWidth={18}
        accessibilityLabel={close}
        onPress={onClose}
        style={[styles.close, isLowScreen && styles.inCorner]}
      >
        {({ pressed }) => (
          <X width={20} height={20} color={c.N10White} opacity={pressed ? 0.8 : 1} />
        )}
      </PressableIcon>
      <View style={[styles.content, isLowScreen && styles.sideBySide]}>
        <View style={[styles.text, isLowScreen && styles.beside]}>
          <GradientScrollView backgroundColor={c.B100PrussianBlue}>
            <AppTextBoldPrimary role="heading" fontSizeMultiplier={1.4} style={styles.centred}>
              {header}
            </AppTextBoldPrimary>
            <AppTextPrimary fontSizeMultiplier={17 / 15} style={[styles.centred, styles.below]}>
              {description}
            </AppTextPrimary>
          </GradientScrollView>
        </View>
        <CallToActionButton
          text={showTranslation}
          buttonColors={buttonColors}
          onPress={onClose}
          pressableStyle={styles.button}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  side: { flex: 1, padding: 16, borderRadius: 10, backgroundColor: c.B100PrussianBlue },
  close: { alignSelf: "flex-end", marginTop: -8, marginEnd: -8 },
  content: { flex: 1, alignItems: "center", justifyContent: "center", gap: 32 },
  text: { flexShrink: 1, width: "100%", maxWidth: 500 },
  inCorner: { position: "absolute", top: 8, right: 8, marginTop: 0, marginEnd: 0, zIndex: 1 },
  sideBySide: { flexDirection: "row" },
  beside: { width: "auto", maxHeight: "100%", flexGrow: 1, flexBasis: 0 },
  /** Less padding than usual leaves room for large text. */
  button: { paddingHorizontal: 20 },
  centred: { textAlign: "center" },
  below: { marginTop: 8 },
});
