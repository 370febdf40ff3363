/*
 * Turns what the user types into sorted phrases and groups. Each change of the query, library,
 * language, flag or groups makes a new question object, and an effect searches for it after a
 * pause in typing. The answer is stored with its question as key and shown only while that
 * question is the current one; until then the caller gets the searching state.
 */
import { useEffect, useState } from "react";
import type { PhrasePair } from "#/content/phrasePairs";
import { usePhrases } from "#/content/usePhrases";
import type { ContentGroup } from "#/services/records";
import { SEARCH_API_V2_FEATURE_FLAG_KEY } from "#/services/remoteConfig";
import { selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { search, type SearchScores } from "./search";

export interface SearchResults {
  /** The best first. */
  phrases: PhrasePair[];
  contentGroups: ContentGroup[];
  isSearching: boolean;
  failed: boolean;
}

/** Whoever goes on typing starts one search, not one for each letter. */
const TYPING_PAUSE_MS = 333;

/**
 * One shared array, because a new one at each render would never equal the one in the question,
 * and the hook would set state without end.
 */
const noGroups: readonly ContentGroup[] = [];
const searching: SearchResults = {
  phrases: [],
  contentGroups: [],
  isSearching: true,
  failed: false,
};

/**
 * Items without a score are left out. From the service 0.9 comes before 0.4, from the device 0.01
 * before 0.2. The filter makes a copy, so the caller's list keeps its order.
 */
function sortByScore<Item>(
  items: readonly Item[],
  getId: (item: Item) => number,
  scores: Record<number, number>,
  source: SearchScores["source"],
): Item[] {
  const direction = source === "intelligent_search" ? -1 : 1;
  const scoreOf = (item: Item) => scores[getId(item)] ?? 0;
  return items
    .filter((item) => scores[getId(item)] !== undefined)
    .sort((one, other) => direction * (scoreOf(one) - scoreOf(other)));
}

/** The phrases of the whole library, and of these groups those that match. Nothing for a blank query. */
export function useSearchResults(
  query: string,
  availableContentGroups: readonly ContentGroup[] = noGroups,
): SearchResults | undefined {
  const wanted = query.trim();
  const translations = usePhrases();
  const language = useAppSelector(selectUserLanguage);
  const apiV2 = useFeatureFlag({ flagKey: SEARCH_API_V2_FEATURE_FLAG_KEY });
  const [found, setFound] = useState<{ key: object; results: SearchResults }>();
  // Results belong to exactly what was searched for, and where.
  const [question, setQuestion] = useState<Question>();
  const isSame =
    question?.wanted === wanted &&
    question.translations === translations &&
    question.language === language &&
    question.apiV2 === apiV2 &&
    question.availableContentGroups === availableContentGroups;
  // Set while rendering, so React renders again at once and never shows the old results beside the
  // new query.
  if (!isSame) setQuestion({ wanted, translations, language, apiV2, availableContentGroups });

  useEffect(() => {
    if (!question?.wanted) return;
    const abort = new AbortController();
    // An answer that comes after the cleanup is dropped, also the failure that an aborted search
    // may end in.
    const finish = (results: Omit<SearchResults, "isSearching">) => {
      if (isCurrent) setFound({ key: question, results: { ...results, isSearching: false } });
    };
    let isCurrent = true;
    const run = async () => {
      const { availableContentGroups: groups, translations: phrases } = question;
      const answer = await search(
        question.wanted,
        groups,
        phrases,
        question.language,
        abort,
        question.apiV2,
      ).catch(() => undefined);
      // A search that throws and one that gives nothing are both reported as failed, unlike one
      // that finds no match.
      if (!answer) return finish({ phrases: [], contentGroups: [], failed: true });
      const { results, source } = answer;
      finish({
        phrases: sortByScore(
          phrases,
          ({ sourceTranslation }) => sourceTranslation.id,
          results.phrases,
          source,
        ),
        contentGroups: sortByScore(groups, ({ id }) => id, results.contentGroups, source),
        failed: false,
      });
    };
    const timer = setTimeout(() => void run(), TYPING_PAUSE_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
      abort.abort();
    };
  }, [question]);

  if (!wanted) return undefined;
  return found && found.key === question ? found.results : searching;
}

interface Question {
  wanted: string;
  translations: PhrasePair[];
  language: ReturnType<typeof selectUserLanguage>;
  apiV2: boolean;
  availableContentGroups: readonly ContentGroup[];
}
