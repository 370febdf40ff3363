import { useCallback, useEffect, useRef, useState } from "react";
import { createLatestOnly } from "#/state/latestOnly";
import type { Answer, Failure } from "./askBackend";

export interface Loaded<T> {
  /** The last good value for this subject; stays while it is loaded again, and when that fails. */
  value?: T;
  /** Why the last try brought nothing. */
  failure?: Failure;
  isLoading: boolean;
  /** Tells whether a value came. */
  reload(): Promise<boolean>;
}

interface Held<T> {
  subject: string | undefined;
  value?: T;
  failure?: Failure;
  isLoading: boolean;
}

/**
 * Loads what a view shows. `subject` names what is asked for, such as an organization's id: when it changes,
 * the former value and late answers to it are gone. Without a subject nothing is asked.
 */
export function useLoaded<T>(
  subject: string | undefined,
  load: () => Promise<Answer<T>>,
): Loaded<T> {
  const [held, setHeld] = useState<Held<T>>({ subject, isLoading: subject !== undefined });
  const [runs] = useState(createLatestOnly);
  const newestLoad = useRef(load);
  useEffect(() => {
    newestLoad.current = load;
  });

  const reload = useCallback(async () => {
    if (subject === undefined) return false;
    const isLatest = runs.begin();
    const update = (change: Partial<Held<T>>) =>
      setHeld((now) => ({
        ...(now.subject === subject ? now : undefined),
        isLoading: false,
        ...change,
        subject,
      }));
    update({ isLoading: true });
    const answer = await newestLoad.current();
    if (!isLatest()) return answer.ok;
    update(answer.ok ? { value: answer.value, failure: undefined } : { failure: answer });
    return answer.ok;
  }, [subject, runs]);

  useEffect(() => {
    void reload();
    return runs.cancel;
  }, [reload, runs]);

  const isCurrent = held.subject === subject;
  return {
    value: isCurrent ? held.value : undefined,
    failure: isCurrent ? held.failure : undefined,
    isLoading: isCurrent ? held.isLoading : subject !== undefined,
    reload,
  };
}
