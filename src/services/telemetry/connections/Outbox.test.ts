// @vitest-environment jsdom
import { expect, it, vi } from "vitest";
import { Outbox } from "./Outbox";

interface Message {
  text: string;
}

/** Starts an outbox, whose requests `answer` answers. */
function start(answer: (texts: string[]) => number | Error) {
  // Holds only batches answered with 200, so refused and failed ones don't appear.
  const sent: string[][] = [];
  const outbox = new Outbox<Message>("test", 2, async (messages) => {
    const texts = messages.map(({ text }) => text);
    const status = answer(texts);
    if (status instanceof Error) throw status;
    if (status === 200) sent.push(texts);
    return new Response(null, { status });
  });
  return { sent, add: (...texts: string[]) => texts.forEach((text) => outbox.add({ text })) };
}

it("sends messages in order, drops refused ones, and keeps the others over a restart", async () => {
  let status: number | Error = 200;
  const first = start((texts) => (texts.includes("wrong") ? 400 : status));
  // Two are sent at once, so the batches are a and b, wrong and c, then d. The 400 drops its whole
  // batch, which is why c is lost too.
  first.add("a", "b", "wrong", "c", "d");
  await vi.waitFor(() => expect(first.sent).toEqual([["a", "b"], ["d"]]), 5000);

  status = new Error("No network");
  first.add("e");
  status = 503;
  first.add("f", "g");
  window.dispatchEvent(new Event("pagehide"));

  // An outbox of the same name acts as the restarted app. The stored e, f and g go ahead of h,
  // which gives two full batches.
  const second = start(() => 200);
  second.add("h");
  await vi.waitFor(
    () =>
      expect(second.sent).toEqual([
        ["e", "f"],
        ["g", "h"],
      ]),
    5000,
  );
  // Only i may arrive, as sent messages must not be restored again.
  const third = start(() => 200);
  third.add("i");
  await vi.waitFor(() => expect(third.sent).toEqual([["i"]]), 5000);
});
