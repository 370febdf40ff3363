import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { ContentListRow } from "#/content/groups/ContentListRow";
import { ContentListView } from "#/content/groups/ContentListView";
import { PageTitle } from "#/design/page/PageTitle";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import { usePhraseCountText } from "#/texts/usePhraseCountText";
import { type RecentItem, useRecentItems } from "./useRecentItems";

/** All that was used lately, the newest first. */
export function RecentlyUsed() {
  const title = useAppText("playlists_recentlyUsedTitle");
  return (
    <ContentListView
      header={
        <PageTitle edgeToEdge marginBottom={0}>
          {title}
        </PageTitle>
      }
      edgeSpacingTop={12}
      contentContainerStyle={{ paddingTop: 28 }}
      data={useRecentItems()}
      keyExtractor={({ key }) => key}
      renderItem={({ item }) => <RecentRow item={item} />}
    />
  );
}

function RecentRow({ item }: { item: RecentItem }) {
  const { contentGroup, subtitle } = item;
  const countText = usePhraseCountText(new Set(item.playlist?.labels).size);
  if (contentGroup)
    return (
      <ContentGroupListRow
        contentGroup={contentGroup}
        typeLabel={subtitle}
        starred={item.starred}
        showContentHighlight={false}
        onContentGroupPressed={({ id }) =>
          amplitudeLogger.logRecentlyUsedPlaylistPressed(undefined, id)
        }
      />
    );
  return (
    <ContentListRow
      type="Playlist"
      title={item.name}
      image={item.icon}
      subtitle={`${subtitle} · ${countText}`}
      onPress={item.onPress}
      onLongPress={item.onLongPress}
    />
  );
}
