/*
 * Chooses one thing to show for a box, in a fixed order: spinner, warning, accessory for the empty
 * state, placeholder, and last the text. Because each case returns early, a text that is present
 * stays hidden while loading or behind a warning. The text itself is built in layers: the words or
 * their segments, then an optional announcement, an optional press area and a scroll view.
 */
import type { ReactNode } from "react";
import { Pressable, StyleSheet, View, type TextStyle } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { GradientScrollView } from "#/design/sheets/GradientScrollView";
import { AppTextSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomTypography } from "#/design/tokens/atomTypography";
import type { Culture } from "#/services/records";
import { requiresTallGlyphSupport } from "#/texts/tallGlyphs";
import type { LiveTranslateRoleColors } from "../look/roleColors";
import {
  LiveTranslateTextSegmentText,
  type LiveTranslateTextSegment,
} from "./LiveTranslateTextSegmentText";
import { useHintSizes } from "./useHintSizes";

/**
 * Factors for the font size, not sizes: 21 / 15 is 1.4 and 19 / 15 is about 1.27.
 */
export const EMPHASIZED_SIZE = 21 / 15;
export const USUAL_SIZE = 19 / 15;
const heavy: TextStyle = { fontWeight: atomTypography.weight.heavy800 };

interface BoxTextProps {
  text: string;
  /** The same text in segments, which are shown instead of it. */
  segments?: readonly LiveTranslateTextSegment[];
  /**
   * Matters only together with `segments`. Left out, it counts as false.
   */
  animateSegments?: boolean;
  languageCode?: Culture;
  emphasizeText?: boolean;
  isHighlighted?: boolean;
  loading?: boolean;
  colors: LiveTranslateRoleColors;
  /** Shown instead of a text that is withheld. */
  warning?: string;
  placeholder: string;
  placeholderLanguage?: Culture;
  emphasizePlaceholderText?: boolean;
  centerPlaceholder?: boolean;
  emptyStateAccessory?: ReactNode;
  maxHeight?: number;
  /** Takes only the room that its text needs. */
  compactContent?: boolean;
  isInBottomSheet?: boolean;
  accessibilityLabel?: string;
  /** Marks the translation's result for tests. */
  isResult?: boolean;
  /** Announces the text to screen readers, where it isn't played automatically. */
  isAnnounced?: boolean;
  onTextPress?: () => void;
  /**
   * Makes the placeholder a button. It has no effect where `emptyStateAccessory` is given, since
   * that is shown instead of the placeholder.
   */
  onEmptyPress?: () => void;
}

/** The text of a box, or its spinner, warning or placeholder. */
export function BoxText(props: BoxTextProps) {
  const { text, languageCode, emphasizeText = false, colors, warning, placeholder } = props;
  // Without a text the usual size applies even with `emphasizeText`.
  const size = emphasizeText && text ? EMPHASIZED_SIZE : USUAL_SIZE;
  const { fontSize, lineHeight } = useScaledFontSize(size);
  // Called before the first return, although only the placeholder needs it: hooks must run in the
  // same order on each render.
  const hintSize = useHintSizes().hint;
  // Tall glyphs get a line height taken from the font size: 20 gives 38. For other texts this is
  // false, which style lists ignore. It comes last in the list below so that it overrides the
  // usual line height.
  const tall = requiresTallGlyphSupport(text, languageCode) && {
    lineHeight: Math.ceil(fontSize * 1.9),
  };

  if (props.loading) {
    return (
      <View style={[styles.waiting, { minHeight: lineHeight }]}>
        <ActivityIndicator size="large" color={colors.actionIconColor} />
      </View>
    );
  }
  // The warning is announced even without `isAnnounced`, which applies to the text alone.
  if (warning !== undefined) {
    return (
      <Announced text={warning} isUrgent>
        <AppTextSecondary
          fontSizeMultiplier={size}
          style={[styles.centered, { color: colors.actionIconColor }, emphasizeText && heavy]}
        >
          {warning}
        </AppTextSecondary>
      </Announced>
    );
  }
  if (!text && props.emptyStateAccessory) {
    return <View style={styles.waiting}>{props.emptyStateAccessory}</View>;
  }
  if (!text) {
    const shown = (
      <AppTextSecondary
        language={props.placeholderLanguage}
        {...hintSize}
        style={[
          { color: colors.actionIconColor },
          props.emphasizePlaceholderText && heavy,
          props.centerPlaceholder && styles.centered,
        ]}
      >
        {placeholder}
      </AppTextSecondary>
    );
    // The button's label joins the box's name and the hint, as in "Input: Type here". Without a
    // name the hint stands alone and no separator is left over.
    return props.onEmptyPress ? (
      <Pressable
        role="button"
        aria-label={[props.accessibilityLabel, placeholder].filter(Boolean).join(": ")}
        onPress={props.onEmptyPress}
        style={styles.empty}
      >
        {shown}
      </Pressable>
    ) : (
      shown
    );
  }
  // The segments replace the text whenever they are given. `??` falls back to the text for
  // undefined, but an empty list would show no words.
  const words = (
    <AppTextSecondary
      language={languageCode}
      fontSizeMultiplier={size}
      testID={props.isResult ? "live-translate-result" : undefined}
      style={[(emphasizeText || props.isHighlighted) && heavy, tall]}
    >
      {props.segments?.map((segment, index) => (
        <LiveTranslateTextSegmentText
          key={segment.id}
          segment={segment}
          isFirst={index === 0}
          animate={props.animateSegments ?? false}
        />
      )) ?? text}
    </AppTextSecondary>
  );
  // The announcement gets the whole `text` even where segments are shown, so the two must say the
  // same.
  const shown = props.isAnnounced ? (
    <Announced text={text} isUrgent>
      {words}
    </Announced>
  ) : (
    words
  );
  // Fills the free height unless `compactContent` is set. `maxHeight` limits both cases, and a
  // longer text scrolls.
  return (
    <View style={[!props.compactContent && styles.fill, { maxHeight: props.maxHeight }]}>
      <GradientScrollView
        isInBottomSheet={props.isInBottomSheet}
        backgroundColor={colors.backgroundColor}
        // At least one line high: a text that is cut off exactly between two lines would look complete.
        indicatorHeight={Math.max(24, lineHeight)}
      >
        {props.onTextPress ? (
          // For touch only: screen readers and keyboards use the edit button below.
          <Pressable
            accessible={false}
            focusable={false}
            tabIndex={-1}
            onPress={props.onTextPress}
            style={styles.textPress}
          >
            {shown}
          </Pressable>
        ) : (
          shown
        )}
      </GradientScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  waiting: { flexGrow: 1, alignItems: "center", justifyContent: "center" },
  centered: { textAlign: "center" },
  // The whole area can be pressed.
  empty: { flexGrow: 1 },
  textPress: { cursor: "auto" },
});
