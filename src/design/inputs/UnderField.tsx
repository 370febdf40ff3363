import { StyleSheet, View } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";

interface UnderFieldProps {
  message?: string;
  messageColor: string;
  length: number;
  maxLength?: number;
  lengthColor: string;
}

/** What is wrong with the text at the left, how long it is at the right. */
export function UnderField({
  message,
  messageColor,
  length,
  maxLength,
  lengthColor,
}: UnderFieldProps) {
  const showsLength = maxLength !== undefined && maxLength > 0;
  if (!message && !showsLength) return null;
  return (
    <View style={styles.row}>
      <View style={styles.message} aria-live="polite">
        {message ? (
          <AppTextSecondary style={{ color: messageColor }}>{message}</AppTextSecondary>
        ) : null}
      </View>
      {showsLength ? (
        <AppTextSecondary style={{ color: lengthColor }}>
          <AppTextSecondary
            style={{ color: length >= maxLength ? atomColors.R80LmrRedDark : lengthColor }}
          >
            {length}
          </AppTextSecondary>
          /{maxLength}
        </AppTextSecondary>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", gap: 12, marginTop: 4 },
  message: { flex: 1 },
});
