import { useMemo } from "react";
import { getContentGroupLabelIds } from "#/content/contentGroupLabels";
import { PhraseList } from "#/content/phrases/PhraseList";
import { usePhrases } from "#/content/usePhrases";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { SubScreenHeaderText } from "#/design/text/AppText";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { selectYourLibraryItems } from "#/organization/accountSection";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { ContentListHeader } from "../listHeader/ContentListHeader";
import { ListActionBar } from "../listHeader/ListActionBar";
import { PlaylistByline } from "../listHeader/PlaylistByline";
import { ContentGroupFooterActions, DoneAddingButton } from "./ContentGroupFooter";
import { useInListSearch } from "./useInListSearch";
import { usePhraseGroup } from "./usePhraseGroup";
import { useShownContentGroup } from "./useShownContentGroup";

export interface PlaylistTutorialProps {
  contentGroup: ContentGroup;
  labelIds: number[];
  onPhraseAudioPlaybackEndedCallback: (labelId: number) => void;
}

/** The screen of a ready-made playlist. The playlist tutorial hands one in. */
export function ContentGroupPlaylistHoc({
  tutorialProps,
}: {
  tutorialProps?: PlaylistTutorialProps;
}) {
  const { contentGroup, addToPlaylistId } = useShownContentGroup();
  const labelIds = useMemo(
    () => (contentGroup ? getContentGroupLabelIds(contentGroup) : []),
    [contentGroup],
  );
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
  ) : null;
}

interface ContentGroupPlaylistProps {
  contentGroup: ContentGroup;
  labelIds: number[];
  tutorialOnPhraseAudioPlaybackEndedCallback?: (labelId: number) => void;
  isTutorial?: boolean;
  addToPlaylistId?: number;
}

const theme = colorThemes.playlist;

function ContentGroupPlaylist(props: ContentGroupPlaylistProps) {
  const { contentGroup, labelIds, isTutorial = false, addToPlaylistId } = props;
  const { id, type, displayName, image } = contentGroup;
  const { isAdding, actions, toRows, rememberUse } = usePhraseGroup(contentGroup, addToPlaylistId);
  const phrases = usePhrases(labelIds);
  const search = useInListSearch(phrases);
  const starred = useAppSelector((state) =>
    selectYourLibraryItems(state).some(({ contentGroupId }) => contentGroupId === id),
  );

  return (
    <AppKeyboardAvoidingView>
      <PhraseList
        phrases={toRows(search.shownPhrases)}
        searchResults={search.searchResults}
        isSearchActive={search.isSearchActive}
        specificColorTheme="playlist"
        addToPlaylistId={addToPlaylistId}
        isTutorial={isTutorial}
        onPhraseAudioPlaybackEndedCallback={props.tutorialOnPhraseAudioPlaybackEndedCallback}
        extraLogInfo={{ searchQuery: search.loggedQuery, contentGroup: { id, type, starred } }}
        onPhraseExpandedCallback={rememberUse}
        phraseListHeaderComponent={
          <ContentListHeader
            {...search.headerProps}
            image={image}
            colorTheme={theme}
            title={
              <SubScreenHeaderText big style={{ color: atomColors.N10White }}>
                {displayName}
              </SubScreenHeaderText>
            }
            subTitle={<PlaylistByline name="Lumaro" />}
            searchPlaceholder={useAppText("search")}
            listInfoComponent={
              <ListActionBar
                activeContentGroup={contentGroup}
                phraseCount={phrases.length}
                isAddPhrasesToPlaylistMode={isAdding}
                isTutorial={isTutorial}
                actions={actions}
              />
            }
          />
        }
        footerComponent={
          isTutorial ? null : isAdding ? (
            <DoneAddingButton colorTheme={theme} />
          ) : (
            <ContentGroupFooterActions actions={actions} />
          )
        }
      />
    </AppKeyboardAvoidingView>
  );
}
