import { useNavigation } from "@react-navigation/native";
import { Pressable, StyleSheet, View } from "react-native";
import { openContentGroup } from "#/content/groups/openContentGroup";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import type { AppNavigation } from "#/routes/params";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { selectTopSectionGroups } from "./feedGroups";
import { GroupPicture } from "./GroupPicture";

/** The first ways into the phrases. */
export function VerifiedPhrasesTopSection() {
  const groups = useAppSelector(selectTopSectionGroups);
  const { isLargeScreen } = useMediaQueries();
  if (groups.length === 0) return null;
  return (
    <View style={styles.lines}>
      {groups.map((group) => (
        <View key={group.id} style={isLargeScreen ? styles.half : styles.whole}>
          <TopCard group={group} />
        </View>
      ))}
    </View>
  );
}

function TopCard({ group }: { group: ContentGroup }) {
  const navigation = useNavigation<AppNavigation>();
  const { displayName, secondaryText } = group;
  return (
    <Pressable
      role="button"
      aria-label={[displayName, secondaryText].filter(Boolean).join(". ")}
      onPress={() => openContentGroup(navigation, group)}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <View style={styles.texts}>
        <AppTextBoldSecondary fontSizeMultiplier={1.1}>{displayName}</AppTextBoldSecondary>
        {secondaryText ? (
          <AppTextSecondary fontSizeMultiplier={0.85} style={styles.secondary}>
            {secondaryText}
          </AppTextSecondary>
        ) : null}
      </View>
      <GroupPicture address={group.squareImage} size={52} />
    </Pressable>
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
  card: {
    flexGrow: 1,
    minHeight: 84,
    flexDirection: "row",
    alignItems: "center",
    gap: 16,
    padding: 16,
    borderWidth: 1,
    borderColor: atomColors.N40LightGray,
    borderRadius: 16,
    backgroundColor: atomColors.N10White,
  },
  pressed: { backgroundColor: atomColors.N30Platinum },
  texts: { flex: 1, gap: 2 },
  secondary: { color: theme.text.pale },
});
