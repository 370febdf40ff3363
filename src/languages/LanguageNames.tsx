import { StyleSheet, View } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { requiresTallGlyphSupport } from "#/texts/tallGlyphs";

const FIRST_SIZE = 17 / 15;

interface LanguageNamesProps {
  first?: string;
  second?: string;
  /** Cultures of the names that aren't in the app's language. */
  firstLanguage?: string;
  secondLanguage?: string;
  color?: string;
  secondColor?: string;
  firstSize?: number;
}

/** The two names of a language or dialect, with room for scripts that need taller lines. */
export function LanguageNames({
  first = "",
  second = "",
  firstLanguage,
  secondLanguage,
  color,
  secondColor,
  firstSize = FIRST_SIZE,
}: LanguageNamesProps) {
  const { fontSize, lineHeight } = useScaledFontSize();
  return (
    <View style={styles.names}>
      <AppTextBoldSecondary
        fontSizeMultiplier={firstSize}
        language={firstLanguage}
        style={[
          styles.name,
          !!color && { color },
          requiresTallGlyphSupport(first) && { lineHeight: Math.ceil(fontSize * 2) },
        ]}
      >
        {first}
      </AppTextBoldSecondary>
      <AppTextSecondary
        fontSizeMultiplier={13 / 15}
        language={secondLanguage}
        style={[
          styles.name,
          { lineHeight: requiresTallGlyphSupport(second) ? Math.ceil(fontSize * 1.6) : lineHeight },
          !!secondColor && { color: secondColor },
        ]}
      >
        {second}
      </AppTextSecondary>
    </View>
  );
}

const styles = StyleSheet.create({
  names: { flexShrink: 1 },
  // Names in Arabic and Hebrew stand under the others, not at the far end of their own line.
  name: { textAlign: "left" },
});
