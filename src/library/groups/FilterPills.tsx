/*
 * Draws the pills that suit the current collection and reports changes of the selection to its
 * owner. It keeps no selection itself: a press builds a new array of keys, the parent stores it
 * and passes back the narrowed collection, and from that the offered pills are worked out afresh.
 * The chosen pills move to the front, with a clear button before them, and the row scrolls back to
 * its start.
 */
import X from "lucide-react-native/icons/x";
import { useEffect, useRef } from "react";
import { Pressable, ScrollView, StyleSheet, View } from "react-native";
import Animated, { FadeIn, LinearTransition } from "react-native-reanimated";
import { Pill } from "#/design/cards/Pill";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";
import { type FilterPillDefinitions, getAvailableFilterPills } from "./filterPillRules";

interface FilterPillsProps<Item> {
  pillDefinitions: FilterPillDefinitions<Item>;
  /** As shown, already narrowed by the selected pills. */
  collectionToFilter: readonly Item[];
  /**
   * The order matters, as it is the order in which the chosen pills appear. Use a new array for a
   * change and the same one otherwise, since its identity triggers the scrolling below.
   */
  selectedPillKeys: readonly string[];
  setSelectedPillKeys: (keys: string[]) => void;
}

const appearing = FadeIn.duration(250);
/**
 * Moves a pill to its new place when the selection reorders the row. This relies on the pill's key
 * staying the same.
 */
const gliding = LinearTransition.duration(300);

/** A row of pills. The selected ones come first, in the order in which they were chosen. */
export function FilterPills<Item>({
  pillDefinitions,
  collectionToFilter,
  selectedPillKeys,
  setSelectedPillKeys,
}: FilterPillsProps<Item>) {
  const row = useRef<ScrollView>(null);
  const clear = useAppText("accessibility_clearInput");
  const offered = getAvailableFilterPills(pillDefinitions, collectionToFilter);
  const isSelected = (key: string) => selectedPillKeys.includes(key);
  // With a, b and c on offer and c then a selected, the row reads c, a, b. A selected key that is
  // no longer offered yields an empty array and so no pill, but it still counts as selected and
  // keeps the clear button visible.
  const shown = [
    ...selectedPillKeys.flatMap((key) => offered.find((pill) => pill.key === key) ?? []),
    ...offered.filter(({ key }) => !isSelected(key)),
  ];
  // A pill chosen far to the right jumps to the front, where it would be out of sight without
  // this.
  useEffect(() => row.current?.scrollTo({ x: 0, animated: false }), [selectedPillKeys]);

  return (
    <ScrollView
      ref={row}
      horizontal
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.row}
    >
      {selectedPillKeys.length > 0 ? (
        <Animated.View entering={appearing}>
          <Pressable
            role="button"
            aria-label={clear}
            onPress={() => setSelectedPillKeys([])}
            style={styles.clear}
          >
            {({ pressed }) => (
              <View style={[styles.badge, pressed && styles.pressedBadge]}>
                <X width={12} height={12} strokeWidth={3} color={atomColors.N80Jet} />
              </View>
            )}
          </Pressable>
        </Animated.View>
      ) : null}
      {shown.map(({ key, label }) => {
        const pill = pillDefinitions.get(key);
        // Decides both the look and the effect of a press. With a and b selected, pressing a
        // leaves b, and pressing c gives a, b, c.
        const selected = isSelected(key);
        return (
          <Animated.View key={key} layout={gliding}>
            <Pill
              label={label}
              icon={pill?.icon}
              capitalize
              forceSingleLine
              small
              selected={selected}
              style={selected ? pill?.selectedStyle : pill?.defaultStyle}
              textColor={selected ? pill?.selectedTextColor : pill?.textColor}
              onSelected={() =>
                setSelectedPillKeys(
                  selected
                    ? selectedPillKeys.filter((chosen) => chosen !== key)
                    : [...selectedPillKeys, key],
                )
              }
            />
          </Animated.View>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  row: {
    flexGrow: 1,
    alignItems: "center",
    gap: 8,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  clear: { width: 28, height: MIN_PRESSABLE_SIZE, justifyContent: "center" },
  badge: {
    width: 24,
    height: 24,
    borderRadius: 12,
    alignItems: "center",
    justifyContent: "center",
    backgroundColor: atomColors.N30Platinum,
  },
  pressedBadge: { backgroundColor: atomColors.N10White },
});
