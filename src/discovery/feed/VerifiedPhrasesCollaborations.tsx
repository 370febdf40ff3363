import { useNavigation } from "@react-navigation/native";
import { Pressable, StyleSheet, View } from "react-native";
import { openContentGroup } from "#/content/groups/openContentGroup";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { DashboardSectionHeader } from "#/library/items/DashboardSectionHeader";
import type { AppNavigation } from "#/routes/params";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import {
  type ContentGroupsById,
  selectNormalizedContentGroups,
} from "#/texts/contentGroupsSection";
import { selectCollaborationGroups } from "./feedGroups";
import { GroupPicture } from "./GroupPicture";

/** What was made together with others. */
export function VerifiedPhrasesCollaborations() {
  const groups = useAppSelector(selectCollaborationGroups);
  const title = useAppText("collaborationSection_title");
  if (groups.length === 0) return null;
  return (
    <View>
      <DashboardSectionHeader text={title} />
      <View style={styles.cards}>
        {groups.map((group) => (
          <CollaborationCard key={group.id} group={group} />
        ))}
      </View>
    </View>
  );
}

/** The playlists of all sections that the user can see, each once. */
export const countPlaylists = ({ sections }: ContentGroup, visible: ContentGroupsById): number =>
  new Set(
    sections
      .flatMap(({ childGroupIds }) => childGroupIds)
      .filter((id) => visible[id]?.type === "Playlist"),
  ).size;

function CollaborationCard({ group }: { group: ContentGroup }) {
  const { displayName, secondaryText } = group;
  const navigation = useNavigation<AppNavigation>();
  const count = useAppSelector((state) =>
    countPlaylists(group, selectNormalizedContentGroups(state)),
  );
  const one = useAppText("playlist_singular");
  const several = useAppText("amount_playlists");
  const countText = count === 1 ? one : fillPlaceholders(several, { amount: count });
  return (
    <Pressable
      role="button"
      aria-label={[displayName, countText, secondaryText].filter(Boolean).join(". ")}
      onPress={() => openContentGroup(navigation, group)}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <View style={styles.texts}>
        <AppTextBoldSecondary fontSizeMultiplier={1.1}>{displayName}</AppTextBoldSecondary>
        <AppTextSecondary fontSizeMultiplier={0.95}>{countText}</AppTextSecondary>
        {secondaryText ? (
          <AppTextSecondary fontSizeMultiplier={0.85} style={styles.secondary}>
            {secondaryText}
          </AppTextSecondary>
        ) : null}
      </View>
      <GroupPicture address={group.squareImage} size={72} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  cards: { gap: 16, paddingHorizontal: designSystemSizes.layout.gutter },
  card: {
    flexDirection: "row",
    alignItems: "center",
    gap: 16,
    padding: 16,
    borderWidth: 1,
    borderColor: atomColors.N40LightGray,
    borderRadius: 16,
    backgroundColor: atomColors.N10White,
  },
  pressed: { borderColor: atomColors.N60SpanishGray },
  texts: { flex: 1, gap: 2 },
  secondary: { color: theme.text.pale },
});
