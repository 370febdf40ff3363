import { useEffect, useState } from "react";
import type { PhrasePair } from "#/content/phrasePairs";
import { usePhrases } from "#/content/usePhrases";
import type { ContentGroup } from "#/services/records";
import { SEARCH_API_V2_FEATURE_FLAG_KEY } from "#/services/remoteConfig";
import { selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { search } from "./search";
import { TYPING_PAUSE_MS, takeFound } from "./takeFound";

interface SearchResults {
  /** The best first. */
  phrases: PhrasePair[];
  contentGroups: ContentGroup[];
  isSearching: boolean;
  failed: boolean;
}

const noGroups: readonly ContentGroup[] = [];
const searching: SearchResults = {
  phrases: [],
  contentGroups: [],
  isSearching: true,
  failed: false,
};

/** Searches all phrases of the library and the given groups. Undefined for a blank query. */
export function useSearchResults(
  query: string,
  availableContentGroups: readonly ContentGroup[] = noGroups,
): SearchResults | undefined {
  const wanted = query.trim();
  const translations = usePhrases();
  const language = useAppSelector(selectUserLanguage);
  const apiV2 = useFeatureFlag({ flagKey: SEARCH_API_V2_FEATURE_FLAG_KEY });
  const [found, setFound] = useState<{ key: object; results: SearchResults }>();
  // The query and content that the results belong to.
  const [question, setQuestion] = useState<Question>();
  const isSame =
    question?.wanted === wanted &&
    question.translations === translations &&
    question.language === language &&
    question.apiV2 === apiV2 &&
    question.availableContentGroups === availableContentGroups;
  if (!isSame) setQuestion({ wanted, translations, language, apiV2, availableContentGroups });

  useEffect(() => {
    if (!question?.wanted) return;
    const abort = new AbortController();
    const finish = (results: Omit<SearchResults, "isSearching">) => {
      if (isCurrent) setFound({ key: question, results: { ...results, isSearching: false } });
    };
    let isCurrent = true;
    const run = async () => {
      const { availableContentGroups: groups, translations: phrases } = question;
      const corpus = {
        contentGroups: groups,
        phrases,
        userLanguage: question.language,
        useVersion2: question.apiV2,
      };
      const answer = await search(question.wanted, corpus, abort).catch(() => undefined);
      if (!answer) return finish({ phrases: [], contentGroups: [], failed: true });
      finish({ ...takeFound(answer, phrases, groups), failed: false });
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
