/*
 * Draws a strip of pills that scrolls sideways, with gap and padding worked out from measured
 * widths. Each action is drawn twice: in the strip, and in an invisible row that uses the default
 * padding. The invisible pills report their widths to state, `getPlaylistFooterLayout` turns these
 * and the strip's width into a layout, and the strip is drawn again with it. Until the widths are
 * known the strip is transparent, ignores touches and is hidden from screen readers.
 */
import { useState } from "react";
import { PixelRatio, Pressable, ScrollView, StyleSheet, View } from "react-native";
import type { Icon } from "#/design/icons/Icon";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { defaultPillPadding, getPlaylistFooterLayout } from "./playlistFooterLayout";

export interface PlaylistFooterAction {
  /**
   * Identifies the pill in the strip and is part of its measuring key, so it must be unique among
   * the actions.
   */
  key: string;
  label: string;
  icon: Icon;
  onPress: () => void;
  disabled?: boolean;
  /** For the screen that builds the list: the strip shows what it is given. */
  visible?: boolean;
}

/**
 * Limits the text in the pills and also the font size in the measuring key, so both must go by the
 * same value.
 */
const LARGEST_TEXT = 1.4;
const { gutter } = designSystemSizes.layout;

/** The pills under a list. If they don't all fit, one is cut by the edge, which shows that the strip scrolls. */
export function PlaylistFooterActions({ actions }: { actions: PlaylistFooterAction[] }) {
  const [stripWidth, setStripWidth] = useState(0);
  // Pill widths with the default padding, by `keyOf`. Entries stay when a text or size changes, so
  // going back to an earlier one finds its width at once.
  const [widths, setWidths] = useState<Record<string, number>>({});
  const { fontSize } = useScaledFontSize(undefined, LARGEST_TEXT);
  // Measured again for another text or text size.
  const keyOf = ({ key, label }: PlaylistFooterAction) =>
    [key, label, fontSize, PixelRatio.getFontScale()].join("|");
  // A changed label has a new key that isn't in `widths` yet, so the strip hides again until that
  // pill has been laid out.
  const isMeasured = stripWidth > 0 && actions.every((action) => keyOf(action) in widths);
  // Widths not yet known count as 0. The layout this gives is provisional and isn't seen, as the
  // strip is still transparent.
  const layout = getPlaylistFooterLayout(
    actions.map((action) => widths[keyOf(action)] ?? 0),
    stripWidth,
    gutter,
  );

  return (
    <View style={styles.frame}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        onLayout={({ nativeEvent }) => setStripWidth(nativeEvent.layout.width)}
        {...(!isMeasured && hiddenFromScreenreadersProps)}
        style={!isMeasured && styles.invisible}
        contentContainerStyle={[
          styles.strip,
          { gap: layout.gap },
          actions.length === 1 && styles.single,
        ]}
      >
        {actions.map((action) => (
          <Pressable
            key={action.key}
            role="button"
            aria-disabled={action.disabled || undefined}
            disabled={action.disabled}
            onPress={action.onPress}
            style={({ pressed }) => [
              styles.pill,
              { paddingHorizontal: layout.paddingHorizontal },
              pressed && styles.pressed,
              action.disabled && styles.disabled,
            ]}
          >
            <PillContent icon={action.icon} label={action.label} />
          </Pressable>
        ))}
      </ScrollView>
      <View {...hiddenFromScreenreadersProps} style={styles.measuring}>
        {actions.map((action) => (
          <View
            key={keyOf(action)}
            style={[styles.pill, { paddingHorizontal: defaultPillPadding }]}
            onLayout={({ nativeEvent }) => {
              // Measured on the invisible pill, whose padding is fixed. The pill in the strip
              // changes with the layout, so measuring that one would feed the result back into its
              // own input.
              const { width } = nativeEvent.layout;
              const key = keyOf(action);
              // Returning the same object for a known width spares a render. The update works on
              // the latest state, because several pills may report before the next render and must
              // not overwrite each other.
              setWidths((known) => (known[key] === width ? known : { ...known, [key]: width }));
            }}
          >
            <PillContent icon={action.icon} label={action.label} />
          </View>
        ))}
      </View>
    </View>
  );
}

/**
 * Used by the shown and the measured pills alike: if their contents differed, the measured widths
 * would be wrong for the strip.
 */
const PillContent = ({ icon: Glyph, label }: Pick<PlaylistFooterAction, "icon" | "label">) => (
  <>
    <Glyph width={18} height={18} color={atomColors.N80Jet} />
    <AppTextBoldSecondary maxFontSizeMultiplier={LARGEST_TEXT} numberOfLines={1}>
      {label}
    </AppTextBoldSecondary>
  </>
);

/**
 * `flexShrink: 0` lets the measured pills keep their natural width even if their row is too narrow
 * for them, and `overflow` clips the rest. `flexGrow` in `single` stretches the content to the
 * strip's width; without it a lone pill would have no room to be centred in.
 */
const styles = StyleSheet.create({
  frame: { backgroundColor: atomColors.N10White, paddingTop: 20 },
  invisible: { opacity: 0, pointerEvents: "none" },
  strip: { alignItems: "center", paddingHorizontal: gutter, paddingBottom: 32 },
  single: { flexGrow: 1, justifyContent: "center" },
  measuring: {
    ...StyleSheet.absoluteFill,
    flexDirection: "row",
    alignItems: "flex-start",
    overflow: "hidden",
    opacity: 0,
    pointerEvents: "none",
  },
  pill: {
    flexDirection: "row",
    flexShrink: 0,
    alignItems: "center",
    gap: 8,
    minHeight: MIN_PRESSABLE_SIZE,
    borderRadius: MIN_PRESSABLE_SIZE / 2,
    borderWidth: 1,
    borderColor: atomColors.N40LightGray,
  },
  pressed: { borderColor: atomColors.N70DavysGray },
  disabled: { opacity: 0.7 },
});
