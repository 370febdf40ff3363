import { StyleSheet, View } from "react-native";
import { designSystemSizes } from "#/design/tokens/sizes";
import { DashboardSectionHeader } from "#/library/items/DashboardSectionHeader";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { HighlightCard } from "../highlights/HighlightCard";
import { selectLatestContentHighlights } from "../highlights/visibleHighlights";
import { ViewAllButton } from "./ViewAllButton";

/** The latest highlights, with a button for all of them. */
export function VerifiedPhrasesHighlights() {
  const highlights = useAppSelector(selectLatestContentHighlights);
  const title = useAppText("discover");
  if (highlights.length === 0) return null;
  return (
    <View>
      <DashboardSectionHeader text={title} rightComponent={<ViewAllButton screen="WhatsNew" />} />
      <View style={styles.cards}>
        {highlights.map((highlight) => (
          <HighlightCard key={highlight.id} highlight={highlight} />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  cards: { gap: 16, paddingHorizontal: designSystemSizes.layout.gutter },
});
