import { useRoute } from "@react-navigation/native";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";

interface ShownContentGroup {
  /** None while it isn't there, or where the packages in force hide it. */
  contentGroup?: ContentGroup;
  /** Phrases are being added to this playlist. */
  addToPlaylistId?: number;
}

/** The group that the route names. */
export function useShownContentGroup(): ShownContentGroup {
  const params = (useRoute().params ?? {}) as { contentGroupId?: number; addToPlaylistId?: number };
  const contentGroup = useAppSelector(
    (state) => selectNormalizedContentGroups(state)[Number(params.contentGroupId)],
  );
  return { contentGroup, addToPlaylistId: params.addToPlaylistId };
}
