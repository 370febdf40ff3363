import type { UnknownAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { Failure } from "#/services/askBackend";
import { tryUntilDone } from "#/services/tryUntilDone";
import { getStore } from "#/state/storeHandle";
import type { Load } from "./contentLoads";
import { alertGeneralUntilClosed } from "./generalAlert";

/** After a longer attempt the failure is shown at once, instead of letting the user wait for further attempts. */
const QUICK_FAILURE_MS = 20_000;

export interface ContentFetch<P> {
  load: Load<P>;
  /** Identifies the data, such as a culture. Of several requests for the same data, the latest one wins. */
  subject: (payload: P) => string;
  /** Whether the store already has usable data. Then a failure isn't shown. */
  isServed: (state: RootState, payload: P) => boolean;
  /** Clears the loading flag of the section. */
  giveUp?: () => UnknownAction;
  isSilent?: (payload: P) => boolean;
  /** Set for app texts and languages, which signed-out screens need as well. */
  outlivesSignOut?: boolean;
}

interface Failed {
  outlivesSignOut: boolean;
  isAnnounced: boolean;
  tryNow: () => void;
  stopTrying: () => void;
}

/**
 * Fetches data that the app needs. After a few attempts it shows one notice for all failures, and continues in the
 * background until it succeeds.
 */
export class ContentLoader {
  readonly #storedRuns = new Map<string, number>();
  readonly #failed = new Map<string, Failed>();
  #runCount = 0;
  #signOutCount = 0;
  #isNoticeOpen = false;

  async run<P extends { retryCount?: number }>(
    kind: string,
    fetch: ContentFetch<P>,
    payload: P,
  ): Promise<void> {
    const key = `${kind}|${fetch.subject(payload)}`;
    const signOutsBefore = this.#signOutCount;
    const isSameUser = () =>
      fetch.outlivesSignOut === true || this.#signOutCount === signOutsBefore;
    const isServed = () => fetch.isServed(getStore().getState(), payload);

    const attempt = async (): Promise<Failure | undefined> => {
      const run = ++this.#runCount;
      const failure = await fetch.load(payload, () => {
        if (!isSameUser() || run < (this.#storedRuns.get(key) ?? 0)) return false;
        this.#storedRuns.set(key, run);
        return true;
      });
      // Another user has signed in and may need the same data, so their request isn't cleared.
      if (!isSameUser()) return undefined;
      if (!failure) this.#forget(key);
      return failure;
    };

    for (let retries = payload.retryCount ?? 0; ; retries--) {
      const startedAt = Date.now();
      if (!(await attempt())) return;
      const isQuick = Date.now() - startedAt < QUICK_FAILURE_MS;
      if (retries <= 0 || !isQuick || isServed()) break;
    }

    if (fetch.giveUp) getStore().dispatch(fetch.giveUp());
    const wasAnnounced = this.#failed.get(key)?.isAnnounced ?? false;
    const isSilent = isServed() || (fetch.isSilent?.(payload) ?? false);
    this.#forget(key);
    this.#failed.set(key, {
      outlivesSignOut: fetch.outlivesSignOut ?? false,
      isAnnounced: wasAnnounced || !isSilent,
      tryNow: () => void this.run(kind, fetch, payload),
      // The backend would refuse the same request again.
      stopTrying: tryUntilDone(async () => {
        const failure = await attempt();
        return !failure || failure.why === "refused";
      }),
    });
    if (!isSilent && !wasAnnounced) await this.#announce();
  }

  /** Drops the requests of a user who has signed out. */
  forgetUser(): void {
    this.#signOutCount += 1;
    for (const [key, { outlivesSignOut }] of this.#failed) if (!outlivesSignOut) this.#forget(key);
  }

  stop(): void {
    for (const key of this.#failed.keys()) this.#forget(key);
  }

  #forget(key: string): void {
    this.#failed.get(key)?.stopTrying();
    this.#failed.delete(key);
  }

  /** Shows one notice for all failures. When it is closed, all requests are repeated. */
  async #announce(): Promise<void> {
    if (this.#isNoticeOpen) return;
    this.#isNoticeOpen = true;
    try {
      await alertGeneralUntilClosed();
    } finally {
      this.#isNoticeOpen = false;
    }
    for (const { tryNow } of this.#failed.values()) tryNow();
  }
}
