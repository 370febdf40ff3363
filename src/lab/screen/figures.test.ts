/*
 * Checks the lab's displayed figures at their edges: the silence countdown, byte sizes and the
 * processor share.
 */
import { expect, it } from "vitest";
import { tellSilence } from "./composer/tellSilence";
import { appCpuPercent, resourceBytes } from "./resourceUsage";

// Without a silence the whole timeout is shown, and a negative remainder counts as 0.
it.each([
  [undefined, "Turn silence 4.0 s", 4000],
  [{ remainingMs: 1250, timeoutMs: 4000 }, "Turn silence 1.3 s", 1250],
  [{ remainingMs: -5, timeoutMs: 4000 }, "Turn complete", 0],
])("counts down %j", (silence, label, now) => {
  expect(tellSilence(silence, 4000)).toMatchObject({ label, value: { max: 4000, now } });
});

// One byte below a GiB still reads in MiB, rounded up to 1024.
it.each([
  [1_073_741_824, "1.0 GiB"],
  [1_073_741_823, "1024 MiB"],
  [-1, undefined],
  [undefined, undefined],
])("tells %j bytes", (bytes, told) => expect(resourceBytes(bytes)).toBe(told));

// 9000 ms of work in 1000 ms on 4 cores would be 225 %, so it is capped at 100.
it.each([
  [{ cpuTimeMs: 500, elapsedTimeMs: 1000, cpuCoreCount: 4 }, 12.5],
  [{ cpuTimeMs: 9000, elapsedTimeMs: 1000, cpuCoreCount: 4 }, 100],
  [{ cpuTimeMs: 500, elapsedTimeMs: 0, cpuCoreCount: 4 }, undefined],
  [{ cpuTimeMs: 500, elapsedTimeMs: 1000 }, undefined],
])("tells the share of the processors in %j", (now, share) =>
  expect(appCpuPercent({ cpuTimeMs: 0, elapsedTimeMs: 0 }, now)).toBe(share),
);
