import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useEffect, useRef, useState } from "react";
import type { Answer, Failure } from "#/services/askBackend";
import { createLatestOnly } from "#/state/latestOnly";

interface Loaded<T> {
  /** The last loaded value of this subject. It stays while it is loaded again, and after a failure. */
  value?: T;
  /** Set if the last attempt has failed. */
  failure?: Failure;
  isLoading: boolean;
  /** Gives true after a success. */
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
 * Loads data for a view. `subject` identifies the data, such as an organization's id: when it changes, the former
 * value and late responses are dropped. Without a subject nothing is loaded.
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

/** The same, but loads again whenever the screen gets the focus, since other users may have changed the data. */
export function useLoadedOnFocus<T>(
  subject: string | undefined,
  load: () => Promise<Answer<T>>,
): Loaded<T> {
  const loaded = useLoading(subject, load);
  const { reload } = loaded;
  useFocusEffect(useCallback(() => void reload(), [reload]));
  return loaded;
}
