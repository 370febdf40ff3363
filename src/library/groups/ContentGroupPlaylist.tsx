/*
 * Shows a ready-made playlist, either the one the route points to or one that the tutorial passes
 * in. The outer component settles which of the two applies and works out the label ids; the inner
 * one loads the phrases, runs them through the search and turns them into rows. Both cases share
 * the same layout, with the tutorial flag removing the footer and the adding mode replacing it.
 */
import { useMemo } from "react";
import { getContentGroupLabelIds } from "#/content/contentGroupLabels";
import { DoneFooter } from "#/content/phrases/DoneFooter";
import { usePhraseCount } from "#/content/usePhraseCount";
import { usePhrases } from "#/content/usePhrases";
import { selectYourLibraryItems } from "#/organization/accountSection";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { ListActionBar } from "../listHeader/ListActionBar";
import { PlaylistByline } from "../listHeader/PlaylistByline";
import { SearchablePhraseList } from "../listHeader/SearchablePhraseList";
import { useInListSearch } from "../listHeader/useInListSearch";
import { MissingList } from "../MissingList";
import { ContentGroupFooterActions } from "./ContentGroupFooterActions";
import { usePhraseGroup } from "./usePhraseGroup";
import { useShownContentGroup } from "./useShownContentGroup";

interface PlaylistTutorialProps {
  contentGroup: ContentGroup;
  /**
   * Taken as given: the tutorial can play a selection of its own, as these ids aren't derived from
   * its group.
   */
  labelIds: number[];
  onPhraseAudioPlaybackEndedCallback: (labelId: number) => void;
}

/** The screen of a ready-made playlist. The playlist tutorial passes one as a prop. */
export function ContentGroupPlaylistHoc({
  tutorialProps,
}: {
  tutorialProps?: PlaylistTutorialProps;
}) {
  // Both hooks run in the tutorial too, although their results go unused there. Returning before
  // them would change the hook order if the prop came or went.
  const { contentGroup, addToPlaylistId } = useShownContentGroup();
  const labelIds = useMemo(
    () => (contentGroup ? getContentGroupLabelIds(contentGroup) : []),
    [contentGroup],
  );
  // The tutorial's group wins over the route's, and no playlist id is passed on, so
  // addToPlaylistId is undefined in it.
  if (tutorialProps)
    return (
      <ContentGroupPlaylist
        contentGroup={tutorialProps.contentGroup}
        labelIds={tutorialProps.labelIds}
        tutorialOnPhraseAudioPlaybackEndedCallback={
          tutorialProps.onPhraseAudioPlaybackEndedCallback
        }
        isTutorial
      />
    );
  return contentGroup ? (
    <ContentGroupPlaylist
      contentGroup={contentGroup}
      labelIds={labelIds}
      addToPlaylistId={addToPlaylistId}
    />
  ) : (
    <MissingList of="contentGroups" />
  );
}

interface ContentGroupPlaylistProps {
  contentGroup: ContentGroup;
  labelIds: number[];
  /**
   * Handed to the list unchanged; undefined outside the tutorial.
   */
  tutorialOnPhraseAudioPlaybackEndedCallback?: (labelId: number) => void;
  isTutorial?: boolean;
  addToPlaylistId?: number;
}

function ContentGroupPlaylist(props: ContentGroupPlaylistProps) {
  const { contentGroup, labelIds, isTutorial = false, addToPlaylistId } = props;
  const { id, type, displayName, image } = contentGroup;
  const { isAdding, actions, toRows, rememberUse } = usePhraseGroup(contentGroup, addToPlaylistId);
  const phrases = usePhrases(labelIds);
  // Counted from the label ids and not from the search result, so the number in the action bar
  // doesn't shrink while the user types.
  const phraseCount = usePhraseCount(labelIds);
  const search = useInListSearch(phrases);
  // True as soon as one library item refers to this group, and false for an empty library. The
  // selector returns a boolean, so library changes that leave the answer alone cause no render.
  // The value goes into the log info only.
  const starred = useAppSelector((state) =>
    selectYourLibraryItems(state).some(({ contentGroupId }) => contentGroupId === id),
  );

  // The tutorial check comes first in the footer, so a tutorial has none, whatever isAdding says.
  return (
    <SearchablePhraseList
      phrases={toRows(search.shownPhrases)}
      search={search}
      specificColorTheme="playlist"
      addToPlaylistId={addToPlaylistId}
      isTutorial={isTutorial}
      onPhraseAudioPlaybackEndedCallback={props.tutorialOnPhraseAudioPlaybackEndedCallback}
      extraLogInfo={{ contentGroup: { id, type, starred } }}
      onPhraseExpandedCallback={rememberUse}
      header={{
        image,
        title: displayName,
        subTitle: <PlaylistByline name="Lumaro" />,
        listInfoComponent: (
          <ListActionBar
            activeContentGroup={contentGroup}
            phraseCount={phraseCount}
            isAddPhrasesToPlaylistMode={isAdding}
            isTutorial={isTutorial}
            actions={actions}
          />
        ),
      }}
      footerComponent={
        isTutorial ? null : isAdding ? (
          <DoneFooter />
        ) : (
          <ContentGroupFooterActions actions={actions} />
        )
      }
    />
  );
}
