/*
 * Tests useLoaded by holding back each request's answer until the test gives it. The first test
 * follows one subject through a load, a reload and a failure; the second lets answers come in the
 * wrong order and changes the subject in between.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, it } from "vitest";
import type { Answer } from "#/services/askBackend";
import { useLoaded } from "#/services/useLoaded";

/** Draws a view whose requests wait for the test. */
function draw(subject?: string) {
  const answers: ((answer: Answer<string>) => void)[] = [];
  // Each load adds its resolver to the list, so an index in answers is the order in which the
  // requests began.
  const load = () => new Promise<Answer<string>>((resolve) => answers.push(resolve));
  const view = renderHook((given?: string) => useLoaded(given, load), { initialProps: subject });
  const answer = (index: number, given: Answer<string>) => act(async () => answers[index]?.(given));
  return { ...view, answers, answer, now: () => view.result.current };
}
const failure = { ok: false, why: "broken" } as const;

it("keeps the value while it is loaded again, and after a failure", async () => {
  const { answer, now } = draw("ward");
  expect(now()).toMatchObject({ value: undefined, isLoading: true });
  await answer(0, { ok: true, value: "beds" });
  expect(now()).toMatchObject({ value: "beds", isLoading: false });
  let hasCome!: Promise<boolean>;
  // The void keeps act synchronous. Awaiting the reload here would hang, since request 1 is
  // answered further down.
  act(() => void (hasCome = now().reload()));
  expect(now()).toMatchObject({ value: "beds", isLoading: true });
  await answer(1, failure);
  expect(now()).toMatchObject({ value: "beds", failure, isLoading: false });
  expect(await hasCome).toBe(false);
});

it("ignores late responses", async () => {
  const { answer, answers, now, rerender } = draw("former ward");
  rerender("ward");
  await answer(0, { ok: true, value: "former beds" });
  expect(now()).toMatchObject({ value: undefined, isLoading: true });
  act(() => void now().reload());
  // Request 1 came from the change of subject and request 2 from the reload, so the older one is
  // answered last and must not win.
  await answer(2, { ok: true, value: "new beds" });
  await answer(1, { ok: true, value: "old beds" });
  expect(now().value).toBe("new beds");
  rerender(undefined);
  expect(now()).toMatchObject({ value: undefined, isLoading: false });
  expect(answers).toHaveLength(3);
});
