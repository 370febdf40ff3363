/*
 * Draws the row below a field from the values it is given, without counting or checking anything
 * itself. The message takes all the free width, which keeps the length at the right even when
 * there is no message.
 */
import { StyleSheet, View } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";

interface UnderFieldProps {
  message?: string;
  messageColor: string;
  length: number;
  maxLength?: number;
  lengthColor: string;
}

/** The line below a field: the error message at the left, the text's length at the right. */
export function UnderField({
  message,
  messageColor,
  length,
  maxLength,
  lengthColor,
}: UnderFieldProps) {
  // A limit of 0 counts as no limit, so "5/0" never appears.
  const showsLength = maxLength !== undefined && maxLength > 0;
  // Without this the empty row would still take its top margin. The number turns red on reaching
  // the limit, not after it: 100 of 100 is already red.
  if (!message && !showsLength) return null;
  return (
    <View style={styles.row}>
      <Announced text={message} style={styles.message}>
        {message ? (
          <AppTextSecondary style={{ color: messageColor }}>{message}</AppTextSecondary>
        ) : null}
      </Announced>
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
