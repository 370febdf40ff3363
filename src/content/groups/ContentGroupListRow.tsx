import { useNavigation } from "@react-navigation/native";
import { memo, useMemo } from "react";
import { selectHighlightedContentLookup } from "#/discovery/contentHighlightSection";
import type { AppNavigation } from "#/routes/params";
import type { ContentGroup } from "#/services/records";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { usePhraseCountText } from "#/texts/usePhraseCountText";
import { useAppText } from "#/texts/appText";
import { getContentGroupLabelIds } from "../contentGroupLabels";
import { usePhraseCount } from "../usePhraseCount";
import { ContentListRow } from "./ContentListRow";
import { openContentGroup } from "./openContentGroup";
import { openContentGroupActions } from "./openContentGroupActions";

interface ContentGroupListRowProps {
  contentGroup: ContentGroup;
  /** In the playlist tutorial a press only tells `onContentGroupPressed`. */
  isTutorial?: boolean;
  selected?: boolean;
  /** In the user's library. */
  starred?: boolean;
  showContentHighlight?: boolean;
  onContentGroupPressed?: (group: ContentGroup) => void;
  /** Set while phrases are being added to this playlist. Passed on to the group's screen. */
  addToPlaylistId?: number;
  hideSubTitle?: boolean;
  /** Replaces the name of the group's type. */
  typeLabel?: string;
}

const kindNames = { Branch: "branch", Area: "area", Playlist: "playlist" } as const;

/** A content group in any list: opens its screen, and a long press offers to copy its phrases. */
export const ContentGroupListRow = memo(function ContentGroupListRow(
  props: ContentGroupListRowProps,
) {
  const { contentGroup, isTutorial = false, addToPlaylistId, onContentGroupPressed } = props;
  const { id, type, displayName } = contentGroup;
  const navigation = useNavigation<AppNavigation>();
  const dispatch = useAppDispatch();
  const labelIds = useMemo(() => getContentGroupLabelIds(contentGroup), [contentGroup]);
  const kindName = useAppText(type === "Module" ? undefined : kindNames[type]);
  const countText = usePhraseCountText(usePhraseCount(labelIds));
  const isHighlighted = useAppSelector(
    (state) => selectHighlightedContentLookup(state).contentGroups[id] ?? false,
  );

  const hasPhrases = type === "Area" || type === "Playlist";
  const kind = props.typeLabel ?? kindName;
  const subtitle = hasPhrases ? `${kind} · ${countText}` : type === "Branch" ? kind : undefined;

  const open = () => {
    if (isTutorial) onContentGroupPressed?.(contentGroup);
    else
      openContentGroup(navigation, contentGroup, {
        addToPlaylistId,
        onOpened: () => onContentGroupPressed?.(contentGroup),
      });
  };

  return (
    <ContentListRow
      title={displayName}
      subtitle={props.hideSubTitle ? undefined : subtitle}
      image={contentGroup.image}
      type={type}
      selected={props.selected}
      starred={props.starred}
      isHighlightedContent={props.showContentHighlight !== false && isHighlighted}
      showChevron={!isTutorial}
      // Modules have no screen of their own.
      onPress={type === "Module" && !isTutorial ? undefined : open}
      onLongPress={
        hasPhrases && !isTutorial && addToPlaylistId === undefined
          ? () => openContentGroupActions(dispatch, contentGroup)
          : undefined
      }
    />
  );
});
