/*
 * Shows the first few items of useRecentItems as cards in a strip, with a button that leads to the
 * full list. The cards share one width limit from useWidestCard.
 */
import { View } from "react-native";
import { DashboardSectionHeader } from "#/library/items/DashboardSectionHeader";
import { useAppText } from "#/texts/appText";
import { CardStrip } from "../feed/CardStrip";
import { useWidestCard } from "../feed/useWidestCard";
import { ViewAllButton } from "../feed/ViewAllButton";
import { RecentItemCard } from "./RecentItemCard";
import { useRecentItems } from "./useRecentItems";

const MOST_CARDS = 3;

/** The feed's section with recently used content. */
export function RecentlyUsedPlaylists() {
  const items = useRecentItems();
  const maxWidth = useWidestCard();
  const title = useAppText("playlists_recentlyUsedTitle");
  // This return has to stay below the hooks. It drops the heading and the button too, so an empty
  // section takes no room.
  if (items.length === 0) return null;
  return (
    <View>
      <DashboardSectionHeader
        text={title}
        rightComponent={<ViewAllButton screen="RecentlyUsed" />}
      />
      <CardStrip gap={8}>
        {items.slice(0, MOST_CARDS).map((item) => (
          <RecentItemCard key={item.key} item={item} maxWidth={maxWidth} />
        ))}
      </CardStrip>
    </View>
  );
}
