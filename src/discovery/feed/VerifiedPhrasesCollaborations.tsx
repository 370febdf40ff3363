import { StyleSheet, View } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { DashboardSectionHeader } from "#/library/items/DashboardSectionHeader";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import {
  type ContentGroupsById,
  selectNormalizedContentGroups,
} from "#/texts/contentGroupsSection";
import { selectCollaborationGroups } from "./feedGroups";
import { GroupCard } from "./GroupCard";

/** Content that was made together with partners. */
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

/** The number of visible playlists in all sections, without duplicates. */
const countPlaylists = ({ sections }: ContentGroup, visible: ContentGroupsById): number =>
  new Set(
    sections
      .flatMap(({ childGroupIds }) => childGroupIds)
      .filter((id) => visible[id]?.type === "Playlist"),
  ).size;

function CollaborationCard({ group }: { group: ContentGroup }) {
  const count = useAppSelector((state) =>
    countPlaylists(group, selectNormalizedContentGroups(state)),
  );
  const one = useAppText("playlist_singular");
  const several = useAppText("amount_playlists");
  return (
    <GroupCard
      group={group}
      countText={count === 1 ? one : fillPlaceholders(several, { amount: count })}
      pictureSize={72}
      pressedStyle={styles.pressed}
    />
  );
}

const styles = StyleSheet.create({
  cards: { gap: 16, paddingHorizontal: designSystemSizes.layout.gutter },
  pressed: { borderColor: atomColors.N60SpanishGray },
});
