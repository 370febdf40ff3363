import { expect, it, vi } from "vitest";
import { findNativeAudio } from "./nativeAudio";

const calls: string[] = [];
const call = (name: string) => async () => void calls.push(name);
vi.mock("expo", () => ({
  requireOptionalNativeModule: () => ({
    startCapture: call("startCapture"),
    cancelCapture: call("cancelCapture"),
    cancelPlayback: call("cancelPlayback"),
  }),
}));

vi.stubGlobal("navigator", {});

it("stops the lab's module, which has neither `stopCapture` nor `cleanup`", async () => {
  const audio = findNativeAudio("LinguisticAudio")!;
  await audio.startCapture({ outboundAudioSuppressed: false });
  await audio.stopCapture();
  await audio.cleanup();
  expect(calls).toEqual(["startCapture", "cancelCapture", "cancelPlayback", "cancelCapture"]);
});
