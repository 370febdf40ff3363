import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useEffect, useRef, useState } from "react";
import type { Answer, Failure } from "#/services/askBackend";
import { createLatestOnly } from "#/state/latestOnly";

interface Loaded<T> {
  /** The last good value for this subject; stays while it is loaded again, and when that fails. */
  value?: T;
  /** Why the last finished try brought nothing. */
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

function useLoading<T>(subject: string | undefined, load: () => Promise<Answer<T>>): Loaded<T> {
  const [held, setHeld] = useState<Held<T>>();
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
        ...(now?.subject === subject && now),
        isLoading: false,
        ...change,
        subject,
      }));
    update({ isLoading: true });
    const answer = await newestLoad.current();
    if (isLatest())
      update(answer.ok ? { value: answer.value, failure: undefined } : { failure: answer });
    return answer.ok;
  }, [subject, runs]);

  const current = held?.subject === subject ? held : undefined;
  return {
    value: current?.value,
    failure: current?.failure,
    isLoading: current?.isLoading ?? subject !== undefined,
    reload,
  };
}

/**
 * Loads what a view shows. `subject` names what is asked for, such as an organization's id: when it changes,
 * the former value and late answers to it are gone. Without a subject nothing is asked.
 */
export function useLoaded<T>(
  subject: string | undefined,
  load: () => Promise<Answer<T>>,
): Loaded<T> {
  const loaded = useLoading(subject, load);
  const { reload } = loaded;
  useEffect(() => void reload(), [reload]);
  return loaded;
}

/** The same for a screen whose data others change meanwhile: it loads again whenever the user comes back to it. */
export function useLoadedOnFocus<T>(
  subject: string | undefined,
  load: () => Promise<Answer<T>>,
): Loaded<T> {
  const loaded = useLoading(subject, load);
  const { reload } = loaded;
  useFocusEffect(useCallback(() => void reload(), [reload]));
  return loaded;
}
