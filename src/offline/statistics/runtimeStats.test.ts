import { expect, it, vi } from "vitest";
import { type RuntimeSample, RuntimeStatsMonitor } from "./runtimeStats";

it("gives the latest sample while it is fresh, and none from before it was turned off", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  const samples: RuntimeSample[] = [
    {
      memoryBytes: 900,
      graphs: [
        { adapter: "ear", devices: ["GPU", "CPU", "toaster"], unmapped: 0 },
        { adapter: "ear", devices: ["CPU"], unmapped: 0 },
        { adapter: "voice", devices: ["ANE"], unmapped: 2 },
      ],
    },
    { memoryBytes: 500 },
  ];
  const monitor = new RuntimeStatsMonitor(async () => samples.shift() ?? { memoryBytes: 1 });
  await monitor.refresh();
  expect(monitor.snapshot("coreml")).toBeUndefined();

  monitor.setEnabled(true);
  await Promise.all([monitor.refresh(), monitor.refresh()]);
  vi.advanceTimersByTime(3000);
  expect(monitor.snapshot("litert", "ear")).toBeUndefined();
  expect(monitor.snapshot("coreml", "ear")).toMatchObject({
    devices: ["CPU", "GPU"],
    partial: false,
  });
  expect(monitor.snapshot("coreml")).toMatchObject({ partial: true });
  expect(monitor.snapshot("coreml", "other")).toMatchObject({ devices: [], partial: true });
  vi.advanceTimersByTime(1);
  expect(monitor.snapshot("coreml", "ear")).toBeUndefined();

  await monitor.refresh();
  expect(monitor.snapshot("coreml")).toMatchObject({
    memoryBytes: 500,
    sampledPeakMemoryBytes: 900,
  });
  monitor.reset();
  expect(monitor.snapshot("coreml")).toBeUndefined();
  await monitor.refresh();
  expect(monitor.snapshot("coreml")).toMatchObject({ sampledPeakMemoryBytes: 1 });
  const late = monitor.refresh();
  monitor.setEnabled(false);
  monitor.setEnabled(true);
  await late;
  expect(monitor.snapshot("coreml")).toBeUndefined();
  vi.useRealTimers();
});
