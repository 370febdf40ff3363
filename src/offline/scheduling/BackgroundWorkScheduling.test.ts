import { beforeEach, expect, it } from "vitest";
import { Deferred } from "#/platform/scheduling/Deferred";
import { BackgroundWorkScheduling } from "./BackgroundWorkScheduling";

let session: AbortController;
let scheduling: BackgroundWorkScheduling;
let begun: string[];

beforeEach(() => {
  session = new AbortController();
  scheduling = new BackgroundWorkScheduling(session.signal);
  begun = [];
});

const settled = () => new Promise((resolve) => setTimeout(resolve, 0));

function add(
  name: string,
  kind: "synthesis" | "diarization",
  signal = new AbortController().signal,
) {
  const work = new Deferred();
  const result = scheduling.run(
    kind,
    () => {
      begun.push(name);
      return work.promise;
    },
    signal,
  );
  result.catch(() => undefined);
  return { finish: () => work.resolve(), fail: () => work.reject(new Error("worn out")), result };
}

it("runs one job at a time, speech output first, and none while speech is being recognised", async () => {
  scheduling.acceptedAudio(100);
  const end = scheduling.beginTranscription();
  add("who speaks", "diarization");
  const first = add("first sentence", "synthesis");
  const second = add("second sentence", "synthesis");
  scheduling.completedAudio(500);
  await settled();
  expect(begun).toEqual([]);

  end();
  end();
  const endNext = scheduling.beginTranscription();
  await settled();
  expect(begun).toEqual(["first sentence"]);
  first.fail();
  await expect(first.result).rejects.toThrow("worn out");
  expect(begun).toHaveLength(1);
  endNext();
  await settled();
  second.finish();
  await settled();
  expect(begun).toEqual(["first sentence", "second sentence", "who speaks"]);
});

it("drops waiting jobs that are cancelled, and all jobs when the session ends", async () => {
  const running = add("running", "synthesis");
  const cancelling = new AbortController();
  const cancelled = add("cancelled", "synthesis", cancelling.signal);
  const waiting = add("waiting", "synthesis");
  await settled();
  cancelling.abort();
  await expect(cancelled.result).rejects.toThrow("offline_cancelled");
  session.abort();
  await expect(waiting.result).rejects.toThrow("offline_cancelled");
  await expect(add("late", "synthesis").result).rejects.toThrow("offline_cancelled");
  running.finish();
  await running.result;
  expect(begun).toEqual(["running"]);
});
