/*
 * Draws a spinner with an optional caption below it in the same colour. Screen readers get the
 * caption as the spinner's label, or a general loading text if no `text` is given.
 */
import {
  ActivityIndicator as Spinner,
  StyleSheet,
  View,
  type ColorValue,
  type StyleProp,
  type ViewStyle,
} from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { theme } from "#/design/tokens/theme";
import { useAppText } from "#/texts/appText";

interface ActivityIndicatorProps {
  size?: "small" | "large";
  color?: ColorValue;
  text?: string;
  style?: StyleProp<ViewStyle>;
}

export function ActivityIndicator({
  size,
  color = theme.primary,
  text,
  style,
}: ActivityIndicatorProps) {
  // Hooks must run on each render, so this is looked up even when `text` replaces it.
  const loading = useAppText("loadingOverlay");
  return (
    <View style={[styles.column, style]}>
      <Spinner size={size} color={color} aria-label={text ?? loading} />
      {text ? (
        <AppTextSecondary style={[styles.caption, { color }]}>{text}</AppTextSecondary>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { alignItems: "center", justifyContent: "center" },
  caption: { marginTop: 20, textAlign: "center" },
});
