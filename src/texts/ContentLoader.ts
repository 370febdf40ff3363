import type { UnknownAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { Failure } from "#/services/askBackend";
import { tryUntilDone } from "#/services/tryUntilDone";
import { getStore } from "#/state/storeHandle";
import type { Load } from "./contentLoads";
import { alertGeneralUntilClosed } from "./generalAlert";

/** A try that took longer than this isn't repeated at once: the user hears of it instead of waiting four times. */
const QUICK_FAILURE_MS = 20_000;

export interface ContentFetch<P> {
  load: Load<P>;
  /** What is fetched, such as a culture: later answers to the same question win. */
  subject: (payload: P) => string;
  /** Whether the store already serves the user, so that a failure needs no further try and no notice. */
  isServed: (state: RootState, payload: P) => boolean;
  /** Clears the loading flag of the section. */
  giveUp?: () => UnknownAction;
  isSilent?: (payload: P) => boolean;
  /** App texts and languages are for signed-out screens too; the rest belongs to the signed-in user. */
  outlivesSignOut?: boolean;
}

interface Failed {
  outlivesSignOut: boolean;
  isAnnounced: boolean;
  tryNow: () => void;
  stopTrying: () => void;
}

/** Fetches what the app can't do without: a few tries at once, one notice for all that fail, and more tries until it is there. */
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
      // The user has changed. The next one may wait for the same, so it isn't forgotten.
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
      // A refusal would be the same the next minute.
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

  /** One notice for all that fail. Closing it tries everything again. */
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
