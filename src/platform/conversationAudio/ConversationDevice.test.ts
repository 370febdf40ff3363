import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ScriptedPlayback } from "#/platform/audioPlayback/ScriptedPlayback";
import { isStreamingTtsCancellation } from "#/platform/speechStream/cancellation";
import { createVoice, type VoiceTurn } from "#/platform/voice/voice";
import { ScriptedRoom } from "#/testing/ScriptedRoom";
import { ConversationDevice } from "./ConversationDevice";
import { CUE_RATE } from "./cues";
import { PcmStreams } from "./PcmStreams";

/** The length of each written sound in milliseconds, and all samples. */
let cues: number[];
let samples: number[];
let files: ScriptedPlayback;
const voice = createVoice();
let playOut: () => void;
let room: ScriptedRoom;
let device: ConversationDevice;
let heard: number[];

const beside = { preserveCapture: true };

const loudspeaker = {
  wake: async () => {},
  open: async (rate: number, _speed: number, { signal }: VoiceTurn) => {
    let onSilence = () => {};
    let isStopped = signal.aborted;
    const stop = () => {
      isStopped = true;
      onSilence();
    };
    signal.addEventListener("abort", stop);
    return {
      write: (piece: Float32Array) => {
        cues.push((piece.length / rate) * 1000);
        samples.push(...piece);
      },
      finish: () =>
        new Promise<void>((resolve) => {
          playOut = onSilence = resolve;
          if (isStopped) resolve();
        }),
      stop,
    };
  },
};

beforeEach(() => {
  cues = [];
  samples = [];
  heard = [];
  files = new ScriptedPlayback();
  playOut = () => {
    throw new Error("Nothing is to be played out");
  };
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  room = new ScriptedRoom({ hum: 200 });
  room.onOpen = async () => {};
  const capture = room.microphone;
  device = new ConversationDevice({ capture, play: files.play, loudspeaker, voice });
  device.onChunk((bytes, amplitude) => heard.push(bytes.length, Math.round(amplitude)));
});
afterEach(() => {
  room.close();
  vi.useRealTimers();
});
const hear = (ms = 40) => vi.advanceTimersByTimeAsync(ms);

it("keeps the microphone on during a sound that preserves the capture, except while it is muted", async () => {
  await device.startCapture({ outboundAudioSuppressed: true });
  await hear();
  expect(heard).toEqual([]);
  await device.setOutboundAudioSuppressed(false);
  const heardBeside = device.playGeneratedAudio("/a", beside);
  await hear();
  expect(heard).toEqual([1280, 200]);
  files.end();
  await heardBeside;
  const alone = device.playGeneratedAudio("/b", {});
  await hear();
  files.end(new Error("no such file"));
  await expect(alone).rejects.toThrow("no such file");
  expect(heard).toHaveLength(2);
});

it("hears speech during the start cue, which completes with the end of its echo", async () => {
  await device.startCapture({ outboundAudioSuppressed: false });
  const isHeard = async () => {
    const before = heard.length;
    await hear();
    return heard.length > before;
  };
  const cue = device.playResumeListeningCue(beside);
  await vi.waitFor(() => expect(cues).toHaveLength(1));
  expect(await isHeard()).toBe(true);
  playOut();
  await cue;
  expect(voice.getEcho()).toBe(0);

  // A muted microphone stays muted after the cue.
  await device.setOutboundAudioSuppressed(true);
  const next = device.playResumeListeningCue(beside);
  await vi.waitFor(() => expect(cues).toHaveLength(2));
  expect(await isHeard()).toBe(false);
  playOut();
  await next;
  expect(await isHeard()).toBe(false);
  await device.setOutboundAudioSuppressed(false);
  expect(await isHeard()).toBe(true);
});

it("reports the loudness while the microphone is muted", async () => {
  const overheard: number[] = [];
  device.onOverheard((ms, amplitude) => overheard.push(ms, Math.round(amplitude)));
  await device.startCapture({ outboundAudioSuppressed: true });
  await vi.waitFor(() => expect(voice.getEcho()).toBe(0));
  overheard.length = 0;
  await hear();
  expect([overheard, heard]).toEqual([[40, 200], []]);
});

it("gives the last sound when it is stopped, and none when it is cancelled", async () => {
  await device.startCapture({ outboundAudioSuppressed: false });
  await hear(20);
  await device.stopCapture();
  expect(heard).toEqual([640, 200]);
  await device.startCapture({ outboundAudioSuppressed: false });
  await hear(20);
  await device.cancelCapture();
  expect([heard.length, room.open]).toEqual([2, 0]);
});

it("closes a microphone that opens only after the clean-up", async () => {
  let open = () => {};
  room.onOpen = () => new Promise<void>((resolve) => (open = resolve));
  const started = device.startCapture({ outboundAudioSuppressed: false });
  const refused = expect(started).rejects.toSatisfy(isStreamingTtsCancellation);
  await vi.waitFor(() => expect(open.name).not.toBe("open"));
  await device.cleanup();
  open();
  await refused;
  expect(room.open).toBe(0);
});

it("opens another microphone when one is unplugged, and reports if there is none", async () => {
  const lost = vi.fn();
  const back = vi.fn();
  device.onCaptureLost(lost);
  device.onCaptureInterrupted((whenBack) => void whenBack.then(back));
  await device.startCapture({ outboundAudioSuppressed: false });
  room.interruptMicrophone();
  expect(back).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(back).toHaveBeenCalled());
  expect(room.open).toBe(1);
  heard = [];
  await hear();
  expect([heard.length, lost.mock.calls.length]).toEqual([2, 0]);
  room.onOpen = () => Promise.reject(new Error("a call"));
  room.interruptMicrophone();
  await vi.waitFor(() => expect(lost).toHaveBeenCalledTimes(1));
  expect(room.open).toBe(0);
});

it("opens no other microphone if the capture is stopped meanwhile", async () => {
  await device.startCapture({ outboundAudioSuppressed: false });
  room.interruptMicrophone();
  await device.stopCapture();
  await new Promise((resolve) => setTimeout(resolve, 0));
  expect(room.open).toBe(0);
});

it("stops the sound when playback is cancelled: a sentence fails, a cue completes", async () => {
  const sentence = device.playGeneratedAudio("/a", beside);
  await device.cancelPlayback();
  await expect(sentence).rejects.toSatisfy(isStreamingTtsCancellation);
  expect(files.heard).toEqual([]);
  const cue = device.playResumeListeningCue(beside);
  await vi.waitFor(() => expect(cues).toHaveLength(1));
  await device.cancelPlayback();
  await cue;
});

it("has three short cues that differ", async () => {
  const drawn = new Set<string>();
  for (const playCue of [
    () => device.playResumeListeningCue(beside),
    () => device.playStopListeningCue({ situation: "stop-good" }),
    () => device.playStopListeningCue({ situation: "stop-bad" }),
  ]) {
    samples = [];
    const played = playCue();
    await vi.waitFor(() => expect(samples.length).toBeGreaterThan(CUE_RATE / 10));
    drawn.add(samples.join());
    playOut();
    await played;
  }
  expect(drawn.size).toBe(3);
  expect(Math.max(...cues)).toBeLessThan(250);
});

it("plays a PCM stream in any pieces, to its end or until it is cancelled, and fails if it is cut short", async () => {
  const streams = new PcmStreams(loudspeaker, voice);
  const played = streams.playPcmStream("a");
  await streams.appendPcmStream("a", Uint8Array.of(0, 0x40, 0));
  await streams.appendPcmStream("a", Uint8Array.of(0xc0));
  expect(samples).toEqual([0.5, -0.5]);
  await streams.finishPcmStream("a");
  await vi.waitFor(() => playOut());
  await played;
  await expect(streams.appendPcmStream("a", Uint8Array.of(0))).rejects.toThrow();

  const cancelled = streams.playPcmStream("b");
  await streams.finishPcmStream("b");
  await streams.cancelPcmStream("b");
  await cancelled;

  const cut = streams.playPcmStream("c");
  await streams.finishPcmStream("c");
  voice.silence();
  await expect(cut).rejects.toSatisfy(isStreamingTtsCancellation);
});
