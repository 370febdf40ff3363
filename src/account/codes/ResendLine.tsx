import { StyleSheet, View } from "react-native";
import { TextButton } from "#/design/buttons/TextButton";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomTypography } from "#/design/tokens/atomTypography";
import { extractAppTextElements, useAppText } from "#/texts/appText";

interface ResendLineProps {
  onPress: () => unknown;
  /** The link is disabled until they are over. */
  secondsLeft?: number;
  loading?: boolean;
  disabled?: boolean;
}

/** Offers a new code. */
export function ResendLine({ onPress, secondsLeft = 0, loading, disabled }: ResendLineProps) {
  const pieces = extractAppTextElements(useAppText("codeVerification_resendCodeLinkText"));
  return (
    <View style={styles.line}>
      {pieces.map(({ text, type, typeOrder }) =>
        type === "Link" ? (
          <View key={`${type}${typeOrder}`} style={styles.place}>
            <TextButton
              text={secondsLeft > 0 ? `${text} (${secondsLeft}s)` : text}
              buttonVariation="secondary"
              fontSizeMultiplier={1}
              textStyle={styles.link}
              loading={loading}
              disabled={disabled || secondsLeft > 0}
              onPress={onPress}
            />
          </View>
        ) : (
          <AppTextSecondary key={`${type}${typeOrder}`} style={styles.text}>
            {text}
          </AppTextSecondary>
        ),
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    justifyContent: "center",
    columnGap: 4,
  },
  // A long link wraps.
  place: { maxWidth: "100%" },
  link: { fontWeight: atomTypography.weight.heavy800, textDecorationLine: "none" },
  text: { textAlign: "center" },
});
