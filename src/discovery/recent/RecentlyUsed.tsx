/*
 * Lists the items of useRecentItems in the order in which that hook returns them. Each row takes
 * one of two forms, depending on whether the item carries a content group or a playlist, and both
 * forms log a press, though by different ways.
 */
import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { ContentListRow } from "#/content/groups/ContentListRow";
import { usePhraseCount } from "#/content/usePhraseCount";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import { usePhraseCountText } from "#/texts/usePhraseCountText";
import { TitledList } from "../TitledList";
import { type RecentItem, useRecentItems } from "./useRecentItems";

/** The complete list of recently used content. */
export function RecentlyUsed() {
  return (
    <TitledList
      title={useAppText("playlists_recentlyUsedTitle")}
      contentContainerStyle={{ paddingTop: 28 }}
      data={useRecentItems()}
      keyExtractor={({ key }) => key}
      renderItem={({ item }) => <RecentRow item={item} />}
    />
  );
}

/**
 * A content group row isn't given item.onPress, which would also log, so its press is logged in
 * the callback here.
 */
function RecentRow({ item }: { item: RecentItem }) {
  const { contentGroup, subtitle } = item;
  // Hooks must run in the same order on each render, so the count is taken before the branch, for
  // a group from an empty list.
  const countText = usePhraseCountText(usePhraseCount(item.playlist?.labels ?? [], true));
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
