/*
 * Draws one list row: a badge for the group's type, a title with an optional subtitle, and marks
 * at the end. It holds no navigation or store access; the caller decides through the props what a
 * press does and which marks appear. The badge and the marks are hidden from screen readers, which
 * get title and subtitle as one label instead. The only state is in `Badge`, which remembers a
 * picture that failed to load.
 */
import ChevronRight from "lucide-react-native/icons/chevron-right";
import Award from "lucide-react-native/icons/award";
import Folder from "lucide-react-native/icons/folder";
import Star from "lucide-react-native/icons/star";
import { useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { AppImage } from "#/design/images/AppImage";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import type { ContentGroup } from "#/services/records";

interface ContentListRowProps {
  /**
   * Cut off after two lines.
   */
  title: string;
  /**
   * When missing or empty, both its line and its part of the spoken label are left out: "Title,
   * Subtitle" becomes "Title".
   */
  subtitle?: string;
  /** A built-in picture's name or an address. */
  image?: string;
  /**
   * Decides the badge: a folder for a branch, otherwise the picture on a circle in the type's
   * colour.
   */
  type: ContentGroup["type"];
  /**
   * Colours the row and marks it as selected for screen readers. The pressed colour comes later in
   * the style list and covers this one during a press.
   */
  selected?: boolean;
  starred?: boolean;
  isHighlightedContent?: boolean;
  /** Also hides the marks beside the chevron when false. */
  showChevron?: boolean;
  /** Without it the row can't be pressed. */
  onPress?: () => void;
  /**
   * Works only together with `onPress`, because a row without that is disabled as a whole.
   */
  onLongPress?: () => void;
}

/**
 * Each multiplier is used twice, for the text itself and for the line height from which the row's
 * size is worked out. Keep both uses on the same constant, or the spacing no longer fits the text.
 */
const TITLE_SIZE = 1.1;
const SUBTITLE_SIZE = 0.7;

/** A row for a playlist or a content group. */
export function ContentListRow(props: ContentListRowProps) {
  const { title, subtitle, selected = false, starred, isHighlightedContent } = props;
  // These follow the scaled font size, so the row's minimum height and padding grow with the text.
  const titleLine = useScaledFontSize(TITLE_SIZE).lineHeight;
  const subtitleLine = useScaledFontSize(SUBTITLE_SIZE).lineHeight;
  return (
    <Pressable
      role={props.onPress ? "button" : undefined}
      disabled={!props.onPress}
      aria-label={subtitle ? `${title}, ${subtitle}` : title}
      aria-selected={selected || undefined}
      onPress={props.onPress}
      onLongPress={props.onLongPress}
      style={({ pressed }) => [
        styles.row,
        {
          // The same height for one to three lines of text.
          minHeight: 2 * titleLine + subtitleLine + 4,
          paddingVertical: (titleLine + subtitleLine + 2) / 4,
        },
        selected && styles.selected,
        pressed && styles.pressed,
      ]}
    >
      <Badge type={props.type} image={props.image} />
      <View style={styles.texts}>
        <AppTextBoldSecondary fontSizeMultiplier={TITLE_SIZE} numberOfLines={2}>
          {title}
        </AppTextBoldSecondary>
        {subtitle ? (
          <AppTextSecondary
            fontSizeMultiplier={SUBTITLE_SIZE}
            numberOfLines={1}
            style={styles.subtitle}
          >
            {subtitle}
          </AppTextSecondary>
        ) : null}
      </View>
      {props.showChevron === false ? null : (
        <View {...hiddenFromScreenreadersProps} style={styles.marks}>
          {starred ? (
            <Star
              width={14}
              height={14}
              color={atomColors.Y80LMRYellowDark}
              fill={atomColors.Y60LMRYellowLight}
            />
          ) : null}
          {isHighlightedContent ? (
            <Award width={18} height={18} color={atomColors.P80LMRPinkDark} />
          ) : null}
          {props.onPress ? (
            <ChevronRight width={20} height={20} color={atomColors.N60SpanishGray} />
          ) : null}
        </View>
      )}
    </Pressable>
  );
}

/**
 * The `Record` type makes the compiler ask for a colour as soon as a new group type is added.
 */
const badgeColors: Record<ContentGroup["type"], string> = {
  Area: atomColors.T90Skobeloff,
  Playlist: atomColors.B90LapisLazuli,
  Module: atomColors.BR90SealBrown,
  Branch: atomColors.BR90SealBrown,
};

/**
 * A branch ignores `image`. For the other types a missing or failed picture removes the whole
 * badge, circle included, and the texts move to the start of the row.
 */
function Badge({ type, image }: Pick<ContentListRowProps, "type" | "image">) {
  // Both hooks must stay above the early returns, since React needs the same hooks in the same
  // order on each render.
  const { isTablet } = useMediaQueries();
  // Holds the failed picture's name instead of a flag, so that a row which gets another picture
  // tries again. After "a" fails the badge is gone; when the prop changes to "b" the two differ
  // and "b" is loaded. Only the latest failure is kept.
  const [failedImage, setFailedImage] = useState<string>();
  const side = isTablet ? 52 : 40;
  const box = { width: side, height: side };
  if (type === "Branch") {
    const size = isTablet ? 26 : 24;
    return (
      <View {...hiddenFromScreenreadersProps} style={[styles.badge, box]}>
        <Folder width={size} height={size} color={atomColors.N80Jet} />
      </View>
    );
  }
  if (!image || image === failedImage) return null;
  // Half the side as radius makes a circle: 20 for a side of 40, or 26 for 52 on tablets. The
  // picture takes half the side as well.
  return (
    <View
      {...hiddenFromScreenreadersProps}
      style={[styles.badge, box, { borderRadius: side / 2, backgroundColor: badgeColors[type] }]}
    >
      <AppImage
        name={image}
        size={isTablet ? 26 : 20}
        tintColor={atomColors.N10White}
        onError={() => setFailedImage(image)}
      />
    </View>
  );
}

/**
 * `pageColumn` is spread first, so the row's own values win over it. `flex: 1` gives the texts the
 * width that badge and marks leave over, which keeps the marks at the end of the row and makes
 * long titles wrap.
 */
const styles = StyleSheet.create({
  row: {
    ...pageColumn,
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    paddingHorizontal: designSystemSizes.layout.gutter,
    backgroundColor: atomColors.N10White,
    borderBottomWidth: 1,
    borderBottomColor: atomColors.N30Platinum,
  },
  selected: { backgroundColor: atomColors.B10FrostBlue },
  pressed: { backgroundColor: atomColors.N30Platinum },
  badge: { alignItems: "center", justifyContent: "center" },
  texts: { flex: 1, gap: 2 },
  subtitle: { color: theme.text.pale },
  marks: { flexDirection: "row", alignItems: "center", gap: 8 },
});
