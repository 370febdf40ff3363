import { useRoute } from "@react-navigation/native";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";

interface ShownContentGroup {
  /** Undefined while it is missing or hidden by the active packages. */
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
