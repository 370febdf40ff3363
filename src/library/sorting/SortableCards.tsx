/*
 * Draws the library's cards as a grid that can be put in order, and ends the sorting on a tap.
 * `SortableCards` sets the grid's width and leaves dragging and order to `SortableItems`, which
 * calls back for each card with its place. Each card sits in a `MoveControl`, so keys and screen
 * readers reach the same moves as the finger.
 */
import { StyleSheet, View } from "react-native";
import Animated, { css } from "react-native-reanimated";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { ContentGroupType } from "#/texts/contentGroupsSection";
import { AreaButton, PlaylistButton } from "../items/AreaOrPlaylistButton";
import { useCardGrid } from "../items/iconSize";
import type { LibraryListItem } from "../items/LibraryListItem";
import { MoveControl } from "./MoveControl";
import { type Place, SortableItems } from "./SortableItems";

interface SortableCardsProps {
  items: readonly LibraryListItem[];
  disabled?: boolean;
  onReorder: (items: LibraryListItem[]) => void;
  buttonSize: number;
  /** A tap on a card ends the sorting. */
  onFinish: () => void;
}

/** The library's cards while they are sorted: they shake, and can be dragged. */
export function SortableCards({ buttonSize, onFinish, ...list }: SortableCardsProps) {
  // The grid is exactly as wide as its columns, because `SortableItems` derives their number from
  // the measured width again: 3 cards of 110 make 330, and 330 / 110 gives 3.
  const { columns } = useCardGrid();
  return (
    <View style={[styles.cards, { width: columns * buttonSize }]}>
      <SortableItems
        {...list}
        cellWidth={buttonSize}
        renderItem={(item, place) => (
          <SortableCard item={item} place={place} width={buttonSize} onFinish={onFinish} />
        )}
      />
    </View>
  );
}

interface SortableCardProps {
  item: LibraryListItem;
  place: Place;
  width: number;
  onFinish: () => void;
}

/**
 * `onFinish` is passed on twice: through `MoveControl` for keys and screen readers, and through
 * the card itself for a tap. The shaking stops for the copy under the finger and for users who
 * want less motion.
 */
function SortableCard({ item, place, width, onFinish }: SortableCardProps) {
  const customizeOrder = useAppText("customizeOrder");
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  const Card = item.type === ContentGroupType.Area ? AreaButton : PlaylistButton;
  return (
    <MoveControl
      label={`${customizeOrder}: ${item.title}`}
      place={place}
      onPress={onFinish}
      style={styles.cell}
    >
      <Animated.View style={reduceMotion || place.isLifted ? undefined : styles.shaking}>
        <Card
          text={item.title}
          imageUrl={item.image}
          starred={item.starred}
          numberOfLines={1}
          isSorting
          onPress={() => {
            // Letting go of a dragged card can arrive as a press too, and that mustn't end the
            // sorting.
            if (!place.hasJustMoved()) onFinish();
          }}
          style={{ width }}
        />
      </Animated.View>
    </MoveControl>
  );
}

/**
 * Starts and ends upright, so that the endless repetition shows no jump.
 */
const shake = css.keyframes({
  "0%": { transform: [{ rotate: "0deg" }] },
  "33%": { transform: [{ rotate: "1deg" }] },
  "67%": { transform: [{ rotate: "-1deg" }] },
  "100%": { transform: [{ rotate: "0deg" }] },
});

/**
 * The animation goes through Reanimated's own `css.create`, as its keyframes aren't a React Native
 * style.
 */
const styles = {
  ...StyleSheet.create({
    cards: { alignSelf: "center", paddingTop: 8 },
    cell: { paddingBottom: 16 },
  }),
  ...css.create({
    shaking: { animationName: shake, animationDuration: 450, animationIterationCount: "infinite" },
  }),
};
