import { StyleSheet, View } from "react-native";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppSelector } from "#/state/storeAccess";
import { selectTopSectionGroups } from "./feedGroups";
import { GroupCard } from "./GroupCard";

/** The buttons at the top of the feed. */
export function VerifiedPhrasesTopSection() {
  const groups = useAppSelector(selectTopSectionGroups);
  const { isLargeScreen } = useMediaQueries();
  if (groups.length === 0) return null;
  return (
    <View style={styles.lines}>
      {groups.map((group) => (
        <View key={group.id} style={isLargeScreen ? styles.half : styles.whole}>
          <GroupCard
            group={group}
            pictureSize={52}
            style={styles.card}
            pressedStyle={styles.pressed}
          />
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  lines: {
    flexDirection: "row",
    flexWrap: "wrap",
    rowGap: 16,
    // Half a gap at each side of a card.
    paddingHorizontal: designSystemSizes.layout.gutter - 6,
  },
  whole: { width: "100%", paddingHorizontal: 6 },
  half: { width: "50%", paddingHorizontal: 6 },
  card: { flexGrow: 1, minHeight: 84 },
  pressed: { backgroundColor: atomColors.N30Platinum },
});
