import type { ReactNode } from "react";
import { StyleSheet, View, type StyleProp, type ViewStyle } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary, type AppTextProps } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { theme } from "#/design/tokens/theme";

interface EmptyStateProps {
  picture: ReactNode;
  title?: string;
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** The shared look of all that fills a screen without content. */
export function EmptyState({ picture, title, children, style }: EmptyStateProps) {
  const { isLowScreen } = useMediaQueries();
  return (
    <View style={[styles.frame, style]}>
      {isLowScreen ? null : picture}
      <View style={styles.column}>
        <AppTextBoldSecondary fontSizeMultiplier={1.2} style={styles.title}>
          {title}
        </AppTextBoldSecondary>
        {children}
      </View>
    </View>
  );
}

export function EmptyStateText({ style, ...props }: AppTextProps) {
  return <AppTextSecondary {...props} style={[styles.text, style]} />;
}

export function EmptyStateLink({ style, ...props }: AppTextProps) {
  return <EmptyStateText role="link" {...props} style={[styles.link, style]} />;
}

const styles = StyleSheet.create({
  frame: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    paddingHorizontal: 32,
    paddingVertical: 24,
  },
  column: { maxWidth: 480 },
  title: { color: atomColors.N90EerieBlack, textAlign: "center", marginTop: 16, marginBottom: 12 },
  text: { color: theme.text.pale, textAlign: "center" },
  link: {
    fontWeight: atomTypography.weight.heavy800,
    textDecorationLine: "underline",
    paddingVertical: 12,
    borderRadius: 8,
  },
});
