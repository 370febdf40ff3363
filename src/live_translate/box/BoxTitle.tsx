/*
 * Renders the heading of a box: a language's name, followed by its own name for itself when that
 * differs and there is room. Screen size and text scale decide whether the second name is shown
 * and how many lines each name may take. The same heading becomes a button when the caller passes
 * a handler, and stays plain text otherwise.
 */
import ChevronDown from "lucide-react-native/icons/chevron-down";
import ChevronRight from "lucide-react-native/icons/chevron-right";
import { Pressable, StyleSheet, View } from "react-native";
import { flushControl } from "#/design/buttons/flushControl";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { requiresTallGlyphSupport } from "#/texts/tallGlyphs";

const TITLE_SIZE = 15 / 15;
const LONGEST_NAMES_WHERE_SCARCE = 26;

interface BoxTitleProps {
  languageName?: string;
  nativeLanguageName?: string;
  color: string;
  numberOfLines?: number;
  /** Opens the language selector. */
  onLanguagePress?: () => void;
  /** Both given: the title collapses and expands its box. */
  minimized?: boolean;
  setMinimized?: (minimized: boolean) => void;
}

/** The language's name in the app's language and in its own. */
export function BoxTitle({
  languageName,
  nativeLanguageName,
  color,
  numberOfLines = 1,
  onLanguagePress,
  minimized = false,
  setMinimized,
}: BoxTitleProps) {
  const { isLowScreen, width } = useMediaQueries();
  const { fontSize, textScaleMultiplier } = useScaledFontSize(TITLE_SIZE, 1.5);
  // A language whose two names are identical is shown once. An undefined own name also keeps the
  // separator out of the joined string and the tall line height off.
  const own = nativeLanguageName === languageName ? undefined : nativeLanguageName;
  // The joined form is measured for the space check and also serves as the button's label, so a
  // screen reader still gets both names when the second one is hidden.
  const names = [languageName, own].filter(Boolean).join(" · ");
  const isLarge = textScaleMultiplier > 1.3;
  const text = {
    fontSizeMultiplier: TITLE_SIZE,
    maxFontSizeMultiplier: 1.5,
    numberOfLines: isLarge ? 2 : numberOfLines,
  };
  // On small screens and in large text, two long names would leave too little room for the translation.
  const isScarce = isLarge || isLowScreen || width < 375;
  // For example, "Portuguese (Brazil) · Português (Brasil)" has 40 characters, more than 26, so a
  // scarce layout drops the part after the dot. With enough room the length doesn't matter.
  const shownOwn = isScarce && names.length > LONGEST_NAMES_WHERE_SCARCE ? undefined : own;
  // Scripts with tall glyphs get 1.6 times the font size, rounded up: a size of 15 gives a line
  // height of 24.
  const tall = requiresTallGlyphSupport(own) && { lineHeight: Math.ceil(fontSize * 1.6) };
  // Two text elements: in a shared one, an Arabic name would be truncated at its beginning.
  const title = (
    <View style={styles.names}>
      <AppTextBoldSecondary {...text} style={[styles.name, { color }]}>
        {shownOwn && languageName ? `${languageName} ·` : languageName}
      </AppTextBoldSecondary>
      {shownOwn ? (
        <AppTextBoldSecondary {...text} style={[styles.name, { color }, tall]}>
          {shownOwn}
        </AppTextBoldSecondary>
      ) : null}
    </View>
  );
  // Collapsing wins over the language selector when both handlers are given. With neither, the
  // title returns below as a plain view without chevron or button role.
  const press = setMinimized ? () => setMinimized(!minimized) : onLanguagePress;
  if (!press) return <View style={styles.line}>{title}</View>;
  const Chevron = minimized ? ChevronRight : ChevronDown;
  return (
    <Pressable
      {...flushControl}
      role="button"
      aria-label={names}
      aria-expanded={setMinimized ? !minimized : undefined}
      onPress={press}
      style={({ pressed }) => [styles.line, styles.button, pressed && styles.pressed]}
    >
      {title}
      <Chevron width={18} height={18} strokeWidth={2.5} color={color} style={styles.icon} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: "row", alignItems: "center", gap: 4, flexShrink: 1 },
  names: { flexDirection: "row", flexWrap: "wrap", columnGap: 4, flexShrink: 1 },
  name: { flexShrink: 1 },
  icon: { flexShrink: 0 },
  button: { minHeight: MIN_PRESSABLE_SIZE, minWidth: MIN_PRESSABLE_SIZE, paddingVertical: 8 },
  pressed: { opacity: 0.72 },
});
