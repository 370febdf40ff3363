import { memo, type ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { insideRing } from "#/design/buttons/insideRing";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import type { Language } from "#/services/records";
import { LanguageNames } from "./LanguageNames";

interface LiveTranslateLanguageRowProps {
  language: Language;
  onPress?: () => void;
  disabled: boolean;
  status?: ReactNode;
}

/** A language that only machine translation knows. */
export const LiveTranslateLanguageRow = memo(function LiveTranslateLanguageRow({
  language,
  onPress,
  disabled,
  status,
}: LiveTranslateLanguageRowProps) {
  return (
    <View role="listitem" style={[styles.row, disabled && styles.disabled]}>
      <Pressable
        {...insideRing}
        role="button"
        aria-label={language.name}
        aria-disabled={disabled || undefined}
        disabled={disabled}
        onPress={onPress}
        style={styles.names}
      >
        <LanguageNames
          first={language.name}
          second={language.nativeName}
          secondLanguage={language.languageCode}
          secondColor={atomColors.N70DavysGray}
        />
      </Pressable>
      {status}
    </View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center" },
  disabled: { opacity: 0.7 },
  names: {
    flex: 1,
    minHeight: MIN_PRESSABLE_SIZE,
    justifyContent: "center",
    paddingVertical: 8,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
});
