import type { ReactNode } from "react";
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";

interface DashboardSectionHeaderProps {
  text: string;
  description?: string;
  fontSizeMultiplier?: number;
  rightComponent?: ReactNode;
  style?: StyleProp<TextStyle>;
  containerStyle?: StyleProp<ViewStyle>;
}

const heading = { role: "heading", "aria-level": 2 } as const;

/** The title of a section, with its control at the end. */
export function DashboardSectionHeader(props: DashboardSectionHeaderProps) {
  const { description, fontSizeMultiplier = 1.3 } = props;
  return (
    <View style={[styles.header, props.containerStyle]}>
      <View style={styles.line}>
        <AppTextBoldSecondary
          {...heading}
          fontSizeMultiplier={fontSizeMultiplier}
          maxFontSizeMultiplier={2}
          style={[styles.title, props.style]}
        >
          {props.text}
        </AppTextBoldSecondary>
        {props.rightComponent}
      </View>
      {description ? (
        <AppTextSecondary fontSizeMultiplier={0.9} numberOfLines={2} style={styles.description}>
          {description}
        </AppTextSecondary>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    minHeight: MIN_PRESSABLE_SIZE,
    justifyContent: "center",
    gap: 4,
    paddingBottom: 4,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  line: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", columnGap: 12 },
  // With large letters the control wraps below the title instead of breaking its words.
  title: { flexGrow: 1, flexShrink: 1, flexBasis: "50%", color: atomColors.N100Black },
  description: { color: theme.text.pale },
});
