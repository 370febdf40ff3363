/*
 * Lays out one row: a tile with the picture, the title with an optional badge, a subtitle and a
 * control at the end. The press area spans the whole row and keeps padding free on the right,
 * where the control lies over it as a sibling. `useSubtitle` makes one string that is both drawn
 * and read out. A drag handle puts the row into its sorting state: it takes the control's place
 * and turns the presses off.
 */
import Ellipsis from "lucide-react-native/icons/ellipsis";
import type { ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { usePhraseCount } from "#/content/usePhraseCount";
import { insideRing } from "#/design/buttons/insideRing";
import { PressableIcon } from "#/design/buttons/PressableIcon";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { ColorThemeType } from "#/design/themes/colorThemes";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { useAppText } from "#/texts/appText";
import { ContentGroupType } from "#/texts/contentGroupsSection";
import { usePhraseCountText } from "#/texts/usePhraseCountText";
import { ListIcon } from "../ListIcon";

interface YourLibraryRowProps {
  title: string;
  labelIds: readonly number[];
  subtitleLeadingIcon?: ReactNode;
  /** A built-in picture's name or an address. */
  image?: string;
  /**
   * Missing for playlists. It picks the word in the subtitle and the tile's colours, and its
   * absence is passed on to the phrase count.
   */
  type?: ContentGroupType;
  /** Replaces the name of the item's type. */
  typeLabel?: string;
  /**
   * Adds a badge to the title and the same words to the end of the row's spoken label.
   */
  isLastUsed?: boolean;
  onPress: () => void;
  /**
   * Called by the button at the end and by a long press on the row. Neither is there to be pressed
   * while a drag handle is shown.
   */
  onActionsPress: () => void;
  /** Replaces the actions button while the lists are sorted. The row can't be pressed then. */
  dragHandle?: ReactNode;
  /**
   * Gives the row the same background as a press does.
   */
  isDragging?: boolean;
}

/** A row of the library, which opens its list. The button at the end shows the actions for it. */
export function YourLibraryRow(props: YourLibraryRowProps) {
  const { title, dragHandle, isDragging, isLastUsed = false, onPress, onActionsPress } = props;
  const subtitle = useSubtitle(props);
  // The press area's label joins the texts as `title. subtitle. lastUsed`, so the drawn badge is
  // hidden from screen readers; otherwise its words could be read twice.
  const lastUsed = useAppText("lastUsed");
  // Joined with the title in the button's label, so that the buttons of different rows can be told
  // apart by ear.
  const options = useAppText("accessibility_playlistOptions");
  // The row is tight when twenty times the title's font size exceeds the screen's width. On a
  // width of 390, a size of 18 gives 360 and the badge stays beside the title; a size of 22 gives
  // 440, so the badge moves below it, the title loses its limit of two lines and the subtitle may
  // take two.
  const { width } = useMediaQueries();
  // With large letters on a small screen, names take as many lines as they need.
  const isTight = 20 * useScaledFontSize(1.1).fontSize > width;
  return (
    <View style={[styles.row, isDragging && styles.pressed]}>
      <Pressable
        {...insideRing}
        role="button"
        aria-label={`${title}. ${subtitle}${isLastUsed ? `. ${lastUsed}` : ""}`}
        disabled={dragHandle !== undefined}
        onPress={onPress}
        onLongPress={onActionsPress}
        style={({ pressed }) => [styles.pressable, pressed && styles.pressed]}
      >
        <Tile image={props.image} type={props.type} />
        <View style={styles.texts}>
          <View style={isTight ? styles.titleLines : styles.titleLine}>
            <AppTextBoldSecondary
              fontSizeMultiplier={1.1}
              numberOfLines={isTight ? undefined : 2}
              style={styles.title}
            >
              {title}
            </AppTextBoldSecondary>
            {isLastUsed ? (
              <View
                {...hiddenFromScreenreadersProps}
                style={[styles.badge, !isTight && styles.badgeBeside]}
              >
                <AppTextBoldSecondary
                  fontSizeMultiplier={0.65}
                  maxFontSizeMultiplier={1.4}
                  numberOfLines={1}
                  style={styles.badgeText}
                >
                  {lastUsed}
                </AppTextBoldSecondary>
              </View>
            ) : null}
          </View>
          <View style={styles.subtitleLine}>
            {props.subtitleLeadingIcon ? (
              <View {...hiddenFromScreenreadersProps}>{props.subtitleLeadingIcon}</View>
            ) : null}
            <AppTextSecondary
              fontSizeMultiplier={0.8}
              numberOfLines={isTight ? 2 : 1}
              style={styles.subtitle}
            >
              {subtitle}
            </AppTextSecondary>
          </View>
        </View>
      </Pressable>
      <View style={styles.end}>
        {dragHandle ?? (
          <PressableIcon
            iconWidth={20}
            accessibilityLabel={`${options}: ${title}`}
            onPress={onActionsPress}
          >
            {({ pressed }) => (
              <Ellipsis
                width={20}
                height={20}
                color={pressed ? atomColors.N60SpanishGray : atomColors.N80Jet}
              />
            )}
          </PressableIcon>
        )}
      </View>
    </View>
  );
}

/**
 * Joins kind and count as `kind · count`. The hooks run even if `typeLabel` replaces the kind,
 * since their order must not change between renders.
 */
function useSubtitle({ type, typeLabel, labelIds }: YourLibraryRowProps): string {
  // Everything but an area counts as a playlist here, items without a type included.
  const kind = useAppText(type === ContentGroupType.Area ? "area" : "playlist");
  // The second argument is true for items without a type, which is how playlists are told from
  // content groups.
  const count = usePhraseCountText(usePhraseCount(labelIds, type === undefined));
  return `${typeLabel ?? kind} · ${count}`;
}

/**
 * Draws the picture on a coloured square. It is hidden from screen readers because the row's label
 * already says what the item is.
 */
function Tile({ image, type }: Pick<YourLibraryRowProps, "image" | "type">) {
  const { isTablet } = useMediaQueries();
  const isArea = type === ContentGroupType.Area;
  const { dashboardButton } = useColorTheme(isArea ? ColorThemeType.area : ColorThemeType.playlist);
  // The icon below takes half of this side: 24 of 48, or 26 of 52. Change both pairs together to
  // keep the proportion.
  const side = isTablet ? 52 : 48;
  return (
    <View
      {...hiddenFromScreenreadersProps}
      style={[
        styles.tile,
        { width: side, height: side, backgroundColor: dashboardButton.backgroundColor },
      ]}
    >
      <ListIcon image={image} size={isTablet ? 26 : 24} color={dashboardButton.icon} />
    </View>
  );
}

/**
 * A 20 wide icon centred in its press area has empty room on both sides, which `END_MARGIN` takes
 * off the gutter. With a gutter of 20 and a press area of 44 the room is 12 and the margin 8, so
 * the icon ends 8 + 12 = 20 from the edge.
 */
const { gutter, spacing } = designSystemSizes.layout;
/** The icon in it lines up with the gutter. */
const END_MARGIN = gutter - (MIN_PRESSABLE_SIZE - 20) / 2;

/**
 * The right padding of `pressable` adds up the end control's margin and width and 4 more, so that
 * texts don't run under it: 8 + 44 + 4 = 56 with the numbers above. In the title line only the
 * title shrinks, while `badgeBeside` holds the badge to half of the line.
 */
const styles = StyleSheet.create({
  row: { backgroundColor: atomColors.N10White },
  pressable: {
    flexDirection: "row",
    alignItems: "center",
    gap: spacing,
    minHeight: 72,
    paddingVertical: 10,
    paddingLeft: gutter,
    paddingRight: END_MARGIN + MIN_PRESSABLE_SIZE + 4,
  },
  pressed: { backgroundColor: atomColors.N30Platinum },
  tile: { alignItems: "center", justifyContent: "center", borderRadius: 10 },
  texts: { flex: 1, gap: 2 },
  titleLine: { flexDirection: "row", alignItems: "center", gap: 8 },
  titleLines: { alignItems: "flex-start", gap: 4 },
  title: { flexShrink: 1 },
  badge: {
    flexShrink: 0,
    paddingHorizontal: 8,
    paddingVertical: 1,
    borderRadius: 10,
    backgroundColor: atomColors.T20LightCyan,
  },
  badgeBeside: { maxWidth: "50%" },
  badgeText: { color: atomColors.T100DeepJungle },
  subtitleLine: { flexDirection: "row", alignItems: "center", gap: 5 },
  subtitle: { flexShrink: 1, color: theme.text.pale },
  // Beside the row's own press area, not in it.
  end: {
    position: "absolute",
    top: 0,
    bottom: 0,
    right: END_MARGIN,
    width: MIN_PRESSABLE_SIZE,
    alignItems: "center",
    justifyContent: "center",
  },
});
