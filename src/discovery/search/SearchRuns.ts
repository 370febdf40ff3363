import { Watched } from "#/platform/Watched";
import type { search, SearchCorpus } from "../searchEngine/search";
import type { SearchScores } from "../searchEngine/searchOnDevice";

/** The searched content, with the languages in which the results are shown. */
export interface ShownCorpus extends SearchCorpus {
  userLocale: string | undefined;
  targetLocale: string | undefined;
}

interface SearchRunsState {
  /** The results of the last finished search. */
  found?: SearchScores;
  query?: string;
  isLoading: boolean;
  /** Where the last results came from. Empty after the field was cleared. */
  source: SearchScores["source"] | "";
}

const atRest: SearchRunsState = { isLoading: false, source: "" };

/**
 * The searches of one open search screen. Of two that overlap only the newer one counts, and what was found once
 * is at hand when the same text comes again.
 */
export class SearchRuns {
  readonly state = new Watched(atRest);
  private answers: { query: string; corpus: ShownCorpus; found: SearchScores }[] = [];
  private current = new AbortController();

  constructor(private readonly ask: typeof search) {}

  async update(query: string, corpus: ShownCorpus, isForced = false): Promise<void> {
    this.cancel();
    if (!query) return this.set({ found: undefined, query, isLoading: false });
    const known = isForced ? undefined : this.findAnswer(query, corpus);
    if (known) return this.set({ found: known, query, isLoading: false });
    this.set({ isLoading: true });
    const run = new AbortController();
    this.current = run;
    const found = await this.ask(query, corpus, run).catch(() => undefined);
    if (this.current !== run) return;
    if (found) this.answers.push({ query, corpus, found });
    this.set({ found, query, isLoading: false, source: found?.source ?? "" });
  }

  /** Called when the search field is cleared. */
  reset(): void {
    this.cancel();
    this.set({ ...atRest, found: undefined, query: undefined });
  }

  /** Drops all cached results. Called when the content has changed. */
  forget(): void {
    this.answers = [];
    this.reset();
  }

  /** Cancels the running search. */
  cancel(): void {
    this.current.abort();
    this.current = new AbortController();
  }

  private findAnswer(query: string, corpus: ShownCorpus): SearchScores | undefined {
    const wanted = query.toLowerCase();
    return this.answers.find(
      (answer) =>
        answer.query.toLowerCase() === wanted &&
        answer.corpus.userLocale === corpus.userLocale &&
        answer.corpus.targetLocale === corpus.targetLocale &&
        // Results from the device are only valid for the content that was stored then.
        (answer.found.source === "intelligent_search" ||
          (answer.corpus.phrases === corpus.phrases &&
            answer.corpus.contentGroups === corpus.contentGroups)),
    )?.found;
  }

  private set(news: Partial<SearchRunsState>): void {
    this.state.set({ ...this.state.get(), ...news });
  }
}
