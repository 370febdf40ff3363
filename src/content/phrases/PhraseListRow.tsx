/*
 * Chooses the component for each kind of list item and joins the item with what it needs from the
 * list's channel and the store. The kind is told by which key the item has, so the order of the
 * tests matters. Rows for phrases look up their own state, such as being open or being in the
 * playlist, so that the list needn't pass it in.
 */
import { memo } from "react";
import { useWatched } from "#/platform/Watched";
import { ListSearchSection } from "../searchRows/ListSearchSection";
import { PhraseListSearchSurveyItem } from "../searchRows/PhraseListSearchSurveyItem";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { selectIsInPlaylist, useIsPhraseChanging } from "#/library/playlistPhrases";
import {
  selectSearchCounter,
  selectSearchSurveySettings,
  selectShowReplies,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { ContentGroupListRow } from "../groups/ContentGroupListRow";
import type { PhraseListItem, PhrasePair } from "../phrasePairs";
import { PhraseListAddToPlaylistItem } from "./PhraseListAddToPlaylistItem";
import { usePhraseListChannel } from "./PhraseListContext";
import { PhraseWrapper } from "./PhraseWrapper";

interface PhraseListRowProps {
  item: PhraseListItem;
  index: number;
}

/**
 * Memoized: a render of the list alone doesn't reach a row whose item and index are the same.
 * Changes in the channel, the store or the open phrase still do, through the hooks.
 */
export const PhraseListRow = memo(function PhraseListRow({ item, index }: PhraseListRowProps) {
  const { addToPlaylistId, events } = usePhraseListChannel();
  if ("searchSection" in item) return <ListSearchSection {...item.searchSection} />;
  if ("searchSurvey" in item) return <SurveyRow isLast={item.isLast} index={index} />;
  // Needs both the mark and a playlist. It comes before the test for content groups, and a marked
  // phrase without a playlist falls through to the ordinary row at the end.
  if ("addToList" in item && addToPlaylistId !== undefined)
    return <PhraseToAdd phrase={item} playlistId={addToPlaylistId} />;
  if ("contentGroup" in item)
    return (
      <ContentGroupListRow
        contentGroup={item.contentGroup}
        onContentGroupPressed={events.onContentGroupPressed}
        addToPlaylistId={addToPlaylistId}
      />
    );
  // What is left after the tests above is a phrase pair, so a new kind of item needs its own test
  // before this line.
  return <PhraseInList phrase={item} />;
});

function PhraseInList({ phrase }: { phrase: PhrasePair }) {
  const { sourceTranslation, targetTranslation } = phrase;
  const labelId = sourceTranslation.id;
  const list = usePhraseListChannel();
  const { openPhrase, understandPhrases } = list;
  // Narrowed to a yes or no for this row: when the open phrase changes from 3 to 7, the answer
  // changes for rows 3 and 7 alone.
  const isOpen = useWatched(openPhrase, (openId) => openId === labelId);
  const isInOrganization = useAppSelector(selectCurrentOrganization) !== null;
  const areRepliesWanted = useAppSelector(selectShowReplies);
  // The understand phrases are optional, and without them the wrapper shows no warning under
  // sensitive phrases. The organization counts twice: for the replies of evaluation phrases and
  // for showing that they are such phrases.
  return (
    <PhraseWrapper
      {...list.events}
      localizedPhrase={sourceTranslation}
      targetPhrase={targetTranslation}
      expanded={isOpen}
      isNewPhrase={list.newPhraseIds.has(labelId)}
      // Evaluation phrases need the replies, even if the user has switched them off.
      showReplies={areRepliesWanted || (sourceTranslation.isEvaluationPhrase && isInOrganization)}
      showEvaluationInfo={isInOrganization}
      localizedUnderstandPhrase={understandPhrases?.sourceUnderstandLabel}
      targetUnderstandPhrase={understandPhrases?.targetUnderstandLabel}
      isTutorial={list.isTutorial}
      specificColorTheme={list.specificColorTheme}
    />
  );
}

/**
 * The press only passes on the id; what it does to the playlist is left to the list's events. The
 * switch follows the store, which is asked for this one playlist and phrase.
 */
function PhraseToAdd({ phrase, playlistId }: { phrase: PhrasePair; playlistId: number }) {
  const { events, specificColorTheme } = usePhraseListChannel();
  const { sourceTranslation } = phrase;
  const labelId = sourceTranslation.id;
  return (
    <PhraseListAddToPlaylistItem
      label={sourceTranslation}
      isInPlaylist={useAppSelector((state) => selectIsInPlaylist(state, playlistId, labelId))}
      busy={useIsPhraseChanging(playlistId, labelId)}
      onPress={() => events.onToggleInPlaylist(labelId)}
      specificColorTheme={specificColorTheme}
    />
  );
}

function SurveyRow({ isLast, index }: { isLast: boolean; index: number }) {
  const { hasFooter, events } = usePhraseListChannel();
  // True if the last submission was made at the present count of searches. If it was made at 5,
  // the answer is true while the counter is 5 and false again at 6.
  const isSubmitted = useAppSelector(
    (state) =>
      selectSearchSurveySettings(state).lastSubmittedSearchCount === selectSearchCounter(state),
  );
  // The survey at the end of the rows gives way to a footer, if the list has one.
  return (
    <PhraseListSearchSurveyItem
      isLastSearchSurveyItem={isLast}
      shouldRenderIfLast={!hasFooter}
      surveySubmittedThisSearch={isSubmitted}
      logSearchSurveyTriggeredEvent={events.logSearchSurveyTriggeredEvent}
      listIndex={index}
    />
  );
}
