import { subDays } from "date-fns/subDays";
import type { AppStore, RootState } from "#/state/RootState";
import type { Answer } from "#/services/askBackend";
import type { ContentHighlight } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import { selectUserLocale } from "#/state/settingsSection";
import { collectPackageMembershipById, mergeContentHighlightsById } from "#/texts/contentPackages";
import { selectEffectivePackageKeys } from "#/texts/packagesInForce";
import { sameData } from "#/texts/sameData";
import { selectContentHighlightsRaw, setContentHighlights } from "../contentHighlightSection";
import { askForHighlights, getHighlightDayLimit } from "../highlights/highlightRequests";
import {
  newestFirst,
  selectContentHighlightPackageMembershipById,
} from "../highlights/visibleHighlights";

export interface OlderHighlightsProgress {
  isLoading: boolean;
  hasError: boolean;
}

/** The parameters of a request for older highlights. Undefined until the newest ones are loaded. */
function readScope(state: RootState) {
  const culture = selectUserLocale(state);
  const { isFetching, startDate } = state.contentHighlight;
  if (!culture || isFetching || Number.isNaN(Date.parse(startDate))) return undefined;
  return { culture, startDate, packageKeys: selectEffectivePackageKeys(state) };
}
type Scope = NonNullable<ReturnType<typeof readScope>>;

/** Fetches older highlights, one period after the other. */
export class OlderHighlights {
  private readonly runs = createLatestOnly();
  private progress: OlderHighlightsProgress = { isLoading: false, hasError: false };
  private isExhausted = false;

  constructor(
    private readonly store: Pick<AppStore, "getState" | "dispatch">,
    private readonly onProgress: (progress: OlderHighlightsProgress) => void,
  ) {}

  private tell(progress: OlderHighlightsProgress): void {
    if (sameData(progress, this.progress)) return;
    this.progress = progress;
    this.onProgress(progress);
  }

  /** Cancels the running fetch. Called for another language or other packages, or when the newest highlights change. */
  restart(): void {
    this.runs.cancel();
    this.isExhausted = false;
    this.tell({ isLoading: false, hasError: false });
  }

  readonly retry = (): Promise<void> => {
    this.tell({ isLoading: false, hasError: false });
    return this.loadMore();
  };

  /** Does nothing after a failure: `retry` fetches the same period again, so that none is skipped. */
  readonly loadMore = async (): Promise<void> => {
    const { isLoading, hasError } = this.progress;
    const scope = readScope(this.store.getState());
    if (isLoading || hasError || this.isExhausted || !scope) return;
    const isLatest = this.runs.begin();
    const isCurrent = () => isLatest() && sameData(scope, readScope(this.store.getState()));
    this.tell({ isLoading: true, hasError: false });
    const hasFailed = !(await this.loadWindow(scope, isCurrent));
    if (isLatest()) this.tell({ isLoading: false, hasError: hasFailed });
  };

  /** Gives false after a failure. A response that is no longer needed is ignored. */
  private async loadWindow(scope: Scope, isCurrent: () => boolean): Promise<boolean> {
    const { culture, packageKeys } = scope;
    const end = new Date(scope.startDate);
    const start = subDays(end, getHighlightDayLimit());
    let answer = await askForHighlights(culture, packageKeys, { start, end });
    // There may be older highlights before an empty period, so all the rest is fetched at once.
    const isRest = isCurrent() && answer.ok && !this.bringsNews(answer.value);
    if (isRest) answer = await askForHighlights(culture, packageKeys, { end });
    if (!isCurrent()) return true;
    if (!answer.ok) return false;
    this.add(answer, start);
    this.isExhausted = isRest;
    return true;
  }

  private bringsNews(highlights: ContentHighlight[]): boolean {
    const known = new Set(selectContentHighlightsRaw(this.store.getState()).map(({ id }) => id));
    return highlights.some(({ id }) => !known.has(id));
  }

  private add({ value }: Extract<Answer<ContentHighlight[]>, { ok: true }>, start: Date): void {
    const state = this.store.getState();
    const merged = mergeContentHighlightsById([value], selectContentHighlightsRaw(state));
    const membership = selectContentHighlightPackageMembershipById(state);
    this.store.dispatch(
      setContentHighlights({
        contentHighlights: newestFirst(merged),
        packageMembershipById: collectPackageMembershipById(value, membership),
        startDate: start.toString(),
      }),
    );
  }
}
