/*
 * Sends what happens in a phrase list to analytics, the backend and the session log. Callers pass
 * the list's state at that moment, while languages, gender and counters are read from the store on
 * each call, so these functions work outside of components. Opening and playing are reported
 * separately, and for recent searches only playing reaches analytics as a used phrase. Group and
 * playlist are attached through getOwner, which drops them for phrases found outside the list.
 */
import type { NavigationProp, ParamListBase } from "@react-navigation/native";
import type { EvaluationPhrase } from "#/content/useEvaluationPhrase";
import { addTranslationEvent } from "#/services/backendClient";
import { AmplitudeLogTypes, amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { getCurrentRouteLogInfoWithParentTab } from "#/services/telemetry/currentRoute";
import type { LoggedContentGroup } from "#/services/telemetry/loggedUse";
import { logTranslationToSession } from "#/session_log/logTranslationToSession";
import {
  selectPhraseClickCounter,
  selectSearchCounter,
  selectSearchSurveySettings,
  selectTargetGender,
  selectTargetLanguage,
  selectUserLanguage,
  selectUserLocale,
  setPhraseClickCount,
} from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import type { SearchSurveyThumb } from "#/state/sheets";
import { openAddToPlaylistBottomSheet } from "#/state/uiSection";
import type { PhraseListItem } from "../phrasePairs";
import { findPhraseRow, getSearchListIndex } from "./phraseListRows";
import type { TranslationUse } from "./translationUse";

/** Added to the analytics events of all phrases in this list. */
export interface PhraseListLogInfo {
  searchQuery?: string;
  playlistId?: number;
  contentGroup?: LoggedContentGroup;
  /** The list shows recent searches. Then only playing a phrase is logged, not opening it. */
  isRecentSearch?: boolean;
}

/** The list's state when a phrase is used. */
export interface UsedPhraseList {
  /**
   * Includes headings and other rows that aren't phrases, in the order on screen, since positions
   * are derived from it.
   */
  rows: readonly PhraseListItem[];
  /**
   * Ids of the phrases that must not be credited to this list's group or playlist.
   */
  outsideIds: ReadonlySet<number>;
  logInfo?: PhraseListLogInfo;
  navigation: Pick<NavigationProp<ParamListBase>, "getState" | "getParent">;
}

/** Phrases that a search found elsewhere belong neither to this group nor to this playlist. */
const getOwner = ({ outsideIds, logInfo }: UsedPhraseList, labelId: number) =>
  outsideIds.has(labelId)
    ? {}
    : { contentGroup: logInfo?.contentGroup, playlistId: logInfo?.playlistId };

/**
 * Headings don't count: with a heading followed by phrases 1 and 2, phrase 2 is in row 2 and gets
 * the index 2 - 1 = 1.
 */
export const getPhraseSearchIndex = ({ rows }: UsedPhraseList, labelId: number): number =>
  getSearchListIndex(rows, findPhraseRow(rows, labelId));

/**
 * Shared by opening and playing. The callers decide by isRecentSearch which of the two is logged,
 * so that one use doesn't count twice.
 */
function logUsedPhrase(
  list: UsedPhraseList,
  labelId: number,
  { evaluationInstanceId }: EvaluationPhrase,
): void {
  const state = getStore().getState();
  const { currentRoute, parentTab } = getCurrentRouteLogInfoWithParentTab(list.navigation);
  const { contentGroup, playlistId } = getOwner(list, labelId);
  amplitudeLogger.logTranslation({
    labelId,
    variant: selectTargetGender(state),
    sourceCultureCode: selectUserLocale(state),
    targetCultureCode: selectTargetLanguage(state)?.languageCode,
    contentGroup,
    playlistId,
    locationInfo: { tabName: parentTab, location: currentRoute.name },
    searchInfo: {
      searchQuery: list.logInfo?.searchQuery,
      searchListIndex: getPhraseSearchIndex(list, labelId),
      isRecentSearch: list.logInfo?.isRecentSearch ?? false,
    },
    evaluationInstanceId,
  });
}

/** Tells analytics that a phrase of earlier searches was played. */
export function reportPlayedPhrase(
  list: UsedPhraseList,
  labelId: number,
  evaluation: EvaluationPhrase,
): void {
  // The counterpart of the check in reportOpenedPhrase: in other lists the phrase was already
  // logged when it was opened.
  if (list.logInfo?.isRecentSearch) logUsedPhrase(list, labelId, evaluation);
}

/** Tells analytics and the backend that a phrase was opened. */
export function reportOpenedPhrase(
  list: UsedPhraseList,
  labelId: number,
  evaluation: EvaluationPhrase,
): void {
  // Leaves before the backend call as well, so opening a recent search isn't counted there either.
  if (list.logInfo?.isRecentSearch) return;
  logUsedPhrase(list, labelId, evaluation);
  const state = getStore().getState();
  const userLanguage = selectUserLanguage(state);
  const targetLanguage = selectTargetLanguage(state);
  // The backend event needs both language ids. Analytics has been told by now, as it can do
  // without a target language.
  if (!userLanguage || !targetLanguage) return;
  const languages = { sourceLanguageId: userLanguage.id, targetLanguageId: targetLanguage.id };
  // Only a statistic, so a failure is ignored.
  addTranslationEvent({ labelId, ...languages }).catch(() => {});
}

/** Logs a played phrase or reply in the session log. */
export function reportTranslationUse(
  list: UsedPhraseList,
  { phraseId, sourceText, targetText, translationMethod }: TranslationUse,
  questionId?: number,
): void {
  // Compared with undefined, so that a question with the id 0 would still make this a reply. The
  // origin also sets the direction: phrases go from staff to patient, replies the other way.
  const origin = questionId === undefined ? "phrase" : "reply";
  const { contentGroup, playlistId } = getOwner(list, phraseId);
  getStore().dispatch(
    logTranslationToSession({
      origin,
      direction: origin === "phrase" ? "hcpToPatient" : "patientToHcp",
      labelId: phraseId,
      sourceText,
      targetText,
      translationMethod,
      metadata: {
        questionId,
        playlistId,
        contentGroupId: contentGroup?.id,
        route: getCurrentRouteLogInfoWithParentTab(list.navigation).currentRoute.name,
        searchQuery: list.logInfo?.searchQuery,
      },
    }),
  );
}

/**
 * Replies to an evaluated question are logged with both ids and the evaluation they belong to.
 * Other replies are logged as a bare press, without ids.
 */
export function reportPlayedReply(
  questionId: number,
  replyId: number,
  { isEvaluationPhrase, evaluationInstanceId, extendedLoggingPermitted }: EvaluationPhrase,
): void {
  // An instance id of 0 is accepted. Only a missing one leads to the plain event.
  if (isEvaluationPhrase && evaluationInstanceId !== undefined)
    amplitudeLogger.logEvaluationReplyPressed({
      isExtendedLoggingPermitted: extendedLoggingPermitted,
      evaluationInstanceId,
      questionLabelId: questionId,
      replyLabelId: replyId,
    });
  else amplitudeLogger.logReplyPressed();
}

/**
 * The target language may be unset, in which case its code is logged as undefined.
 */
export function reportShownImages(labelId: number): void {
  const state = getStore().getState();
  amplitudeLogger.logImageSupportShown(
    labelId,
    selectUserLocale(state),
    selectTargetLanguage(state)?.languageCode,
  );
}

export function countPlayedPhrase(): void {
  const store = getStore();
  // The counter is read at the time of the call, so calls in a row add up. If it isn't set yet it
  // starts from 0, and the first play stores 1.
  store.dispatch(setPhraseClickCount((selectPhraseClickCounter(store.getState()) ?? 0) + 1));
}

/** Opens the sheet that puts a phrase into a playlist. */
export function openPlaylistSheet(list: UsedPhraseList, labelId: number): void {
  // For a phrase from outside the list, the sheet gets no group or playlist to log, but still the
  // search text and the position.
  const { contentGroup, playlistId } = getOwner(list, labelId);
  getStore().dispatch(
    openAddToPlaylistBottomSheet({
      phraseId: labelId,
      logParams: {
        contentGroupId: contentGroup?.id,
        playlistId,
        searchQuery: list.logInfo?.searchQuery,
        searchIndex: getPhraseSearchIndex(list, labelId),
      },
    }),
  );
}

/**
 * The position is either a number or the marker for the end of the list and is passed on as it is.
 * A missing search text is sent as an empty string.
 */
export function reportSearchSurvey(
  { rows, logInfo }: UsedPhraseList,
  listPosition: number | "end_of_list",
  sentiment: SearchSurveyThumb,
): void {
  const state = getStore().getState();
  amplitudeLogger.logSearchSurveyEvent(AmplitudeLogTypes.SEARCH_SURVEY_TRIGGERED, {
    listPosition,
    searchCount: selectSearchCounter(state),
    query: logInfo?.searchQuery ?? "",
    searchHits: rows.filter((item) => !("searchSurvey" in item)).length,
    seenCount: selectSearchSurveySettings(state).searchCountsSeen.length,
    sentiment,
    searchSurveyVersion: "6.0.0",
  });
}
