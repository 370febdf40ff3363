import type { ViewToken } from "@shopify/flash-list";
import { useEffect, useEffectEvent, useLayoutEffect, useState } from "react";
import { togglePhraseInPlaylist } from "#/library/playlistPhrases";
import { amplitudeLogger, PlaylistEvents } from "#/services/telemetry/amplitudeLogger";
import { getCurrentRouteLogInfoWithParentTab } from "#/services/telemetry/currentRoute";
import { searchSurveySeen } from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import type { PhraseListItem } from "../phrasePairs";
import { type EvaluationPhrase, useEvaluationPhrase } from "../useEvaluationPhrase";
import { NO_PHRASE } from "./OpenPhrase";
import type { PhraseListProps } from "./PhraseListProps";
import type { PhraseListEvents } from "./PhraseListContext";
import {
  countPlayedPhrase,
  getPhraseSearchIndex,
  openPlaylistSheet,
  reportOpenedPhrase,
  reportPlayedPhrase,
  reportPlayedReply,
  reportSearchSurvey,
  reportShownImages,
  reportTranslationUse,
  type UsedPhraseList,
} from "./phraseListReports";

interface ListInUse {
  props: PhraseListProps;
  list: UsedPhraseList;
  openId: number;
  onToggle: (labelId: number) => void;
}

/** The callbacks for the rows of a list. They never change, so that they don't cause redraws. */
export function usePhraseListEvents(inUse: ListInUse) {
  const { openId } = inUse;
  const evaluation = useEvaluationPhrase(openId);

  const reportOpened = useEffectEvent(() => {
    reportOpenedPhrase(inUse.list, openId, evaluation);
    if (!inUse.list.outsideIds.has(openId)) inUse.props.onPhraseExpandedCallback?.(openId);
  });
  useEffect(() => {
    if (openId !== NO_PHRASE) reportOpened();
  }, [openId]);

  const [reporter] = useState(createReporter);
  useLayoutEffect(() => reporter.update({ ...inUse, evaluation }));
  return reporter.events;
}

type Events = PhraseListEvents & {
  onVisibleRowsChanged: (info: { viewableItems: ViewToken<PhraseListItem>[] }) => void;
};

function createReporter() {
  // Set in an effect, before a row can call them.
  let now!: ListInUse & { evaluation: EvaluationPhrase };
  const events: Events = {
    onToggleExpand: (labelId) => now.onToggle(labelId),
    onToggleInPlaylist: (labelId) => void toggleInPlaylist(now, labelId),
    onImageSupportOpen: reportShownImages,
    onPhraseStopPlaying: (labelId) => {
      countPlayedPhrase();
      reportPlayedPhrase(now.list, labelId, now.evaluation);
      now.props.onPhraseAudioPlaybackEndedCallback?.(labelId);
    },
    onReplyStopPlaying: (replyId) => reportPlayedReply(now.openId, replyId, now.evaluation),
    openPlaylistBottomSheet: (labelId) => openPlaylistSheet(now.list, labelId),
    onTranslationUsed: (use) => reportTranslationUse(now.list, use),
    onReplyTranslationUsed: (use) => reportTranslationUse(now.list, use, now.openId),
    onContentGroupPressed: (group) => now.props.onContentGroupPressed?.(group),
    logSearchSurveyTriggeredEvent: (listPosition, sentiment) =>
      reportSearchSurvey(now.list, listPosition, sentiment),
    onVisibleRowsChanged: ({ viewableItems }) => {
      if (viewableItems.some(({ item }) => "searchSurvey" in item))
        getStore().dispatch(searchSurveySeen());
    },
  };
  return {
    events,
    update: (news: typeof now) => {
      now = news;
    },
  };
}

async function toggleInPlaylist({ props, list }: ListInUse, labelId: number) {
  const { addToPlaylistId } = props;
  if (addToPlaylistId === undefined) return;
  const change = togglePhraseInPlaylist(addToPlaylistId, labelId);
  if (!change || !(await change.isSaved)) return;
  const { currentRoute, parentTab } = getCurrentRouteLogInfoWithParentTab(list.navigation);
  const { searchQuery, contentGroup } = list.logInfo ?? {};
  amplitudeLogger.logPlaylistEvent(
    change.isAdded ? PlaylistEvents.PHRASE_ADDED : PlaylistEvents.PHRASE_REMOVED,
    addToPlaylistId,
    {
      phraseId: labelId,
      contentGroupId: list.outsideIds.has(labelId) ? undefined : contentGroup?.id,
      locationInfo: { tabName: parentTab, activeScene: currentRoute.name },
      searchInfo: { searchQuery, searchListIndex: getPhraseSearchIndex(list, labelId) },
    },
  );
}
