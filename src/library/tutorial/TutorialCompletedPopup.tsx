/*
 * Renders a title, a description and two stacked choices, and keeps no state of its own. A press
 * on a choice goes straight to the matching callback, so closing the popup and any navigation are
 * up to the parent. Both choices share one row component, which keeps their height and pressed
 * look the same.
 */
import { Pressable, StyleSheet, View } from "react-native";
import { insideRing } from "#/design/buttons/insideRing";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";

interface TutorialCompletedPopupProps {
  onKeepExploring: () => void;
  onLeave: () => void;
}

/** After the first phrase: stay, or end the tutorial. */
export function TutorialCompletedPopup({ onKeepExploring, onLeave }: TutorialCompletedPopupProps) {
  // The texts are read by hooks inside the JSX. This works because nothing here is conditional: a
  // text shown only sometimes would change the number of hook calls between renders.
  return (
    <View>
      <View style={styles.texts}>
        <AppTextBoldSecondary role="heading" fontSizeMultiplier={1.4} style={styles.centered}>
          {useAppText("playlistDemo_CompletedPopupTitle")}
        </AppTextBoldSecondary>
        <AppTextSecondary fontSizeMultiplier={17 / 15} style={styles.centered}>
          {useAppText("playlistDemo_CompletedPopupDescription")}
        </AppTextSecondary>
      </View>
      <Choice text={useAppText("playlistDemo_CompletedButtonContinue")} onPress={onKeepExploring} />
      <Choice text={useAppText("leaveDemo")} onPress={onLeave} />
    </View>
  );
}

function Choice({ text, onPress }: { text: string; onPress: () => void }) {
  // The row grows with the user's text size: a line height of 20 gives at least 44, one of 40 at
  // least 64. As a minimum, it also lets a label that wraps make the row taller.
  const { lineHeight } = useScaledFontSize();
  return (
    <Pressable
      {...insideRing}
      role="button"
      onPress={onPress}
      style={({ pressed }) => [
        styles.choice,
        { minHeight: lineHeight + 24 },
        pressed && styles.pressed,
      ]}
    >
      <AppTextBoldSecondary style={styles.centered}>{text}</AppTextBoldSecondary>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  texts: { gap: 12, padding: designSystemSizes.layout.insetGutter },
  centered: { textAlign: "center" },
  choice: {
    justifyContent: "center",
    paddingHorizontal: designSystemSizes.layout.gutter,
    borderTopWidth: 1,
    borderTopColor: atomColors.N30Platinum,
    backgroundColor: atomColors.N10White,
  },
  pressed: { backgroundColor: atomColors.N20Cultured },
});
