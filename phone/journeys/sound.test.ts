import { expect, test } from "@jest/globals";
import { control, leaveApp, press, returnToApp, waitFor } from "../app";
import { soundSession } from "../native/AudioAPIModule";
import { decode } from "../sound/decode";
import { outputDevice } from "../sound/OutputDevice";
import {
  describeSound,
  type HeardSound,
  heardSounds,
  hearInRoom,
  indexAt,
  now,
  ROOM_RATE,
} from "../sound/room";
import { hear, openPhrase, pause } from "../soundJourneys";

/** The recording as it sounds without any interruption. */
async function findRecording(): Promise<HeardSound> {
  const requests = await control.requests("GET");
  const request = requests.findLast(({ path }) => path.includes("/files/sounds/"));
  const file = await machine.fetch(`${control.origin}${request?.path}`);
  const sound = decode(Buffer.from(await file.arrayBuffer()), ROOM_RATE);
  return describeSound(sound.getChannelData(0), ROOM_RATE)!;
}

test("a phrase plays, and can be played again after a headset has interrupted it", async () => {
  await openPhrase();
  const byItself = await hear(800);
  expect(byItself.pitch).toBeCloseTo((await findRecording()).pitch, -1);
  await press("Play");
  await pause(300);
  outputDevice.changeRoute();
  // The button offers it again once the playback has certainly ended.
  await press("Play");
  await hear(800);
});

test("a phrase plays to its end at another speed", async () => {
  const { store } = require("../../src/core/store") as typeof import("../../src/core/store");
  const { setSoundPlaySpeed } =
    require("../../src/state/settingsSection") as typeof import("../../src/state/settingsSection");
  store.dispatch(setSoundPlaySpeed(0.5));
  await openPhrase();
  const { ms } = await hear(1600);
  expect(ms).toBeGreaterThan(1585);
});

test("on a slow connection, speech pauses only now and then, not after every quarter of a second", async () => {
  const { loudspeaker } =
    require("../../src/platform/loudspeaker") as typeof import("../../src/platform/loudspeaker");
  const { voice } =
    require("../../src/platform/voice/voice") as typeof import("../../src/platform/voice/voice");
  const begin = indexAt(now());
  const stream = await loudspeaker.open(ROOM_RATE, 1, voice.take());
  for (let piece = 0; piece < 9; piece += 1) {
    stream.write(Float32Array.from({ length: ROOM_RATE / 4 }, (_, at) => 0.5 * Math.sin(at / 5)));
    await pause(320);
  }
  await stream.finish();
  // The silent parts of 40 ms and more.
  const pauses = [...hearInRoom(begin)]
    .map((sample) => (Math.abs(sample) > 0.01 ? "s" : "-"))
    .join("")
    .match(new RegExp(`(?<=s)-{${indexAt(40)},}(?=s)`, "g"));
  expect(pauses?.length).toBeLessThan(7);
});

test("a phone call stops the speech", async () => {
  await openPhrase();
  await waitFor(() => expect(outputDevice.running.size).toBe(1));
  await pause(300);
  soundSession.interrupt();
  await press("Play");
  await hear(800);
  expect(heardSounds.map(({ ms }) => ms < 700)).toEqual([true, false]);
});

test("leaving the app releases the audio session, and lets the phone sleep", async () => {
  await openPhrase();
  await hear(800);
  leaveApp();
  await pause(100);
  const { focus, isActive } = soundSession;
  expect({ focus, isActive, running: outputDevice.running.size }).toEqual({
    focus: undefined,
    isActive: false,
    running: 0,
  });
  // A headset would wake an output that is only paused.
  outputDevice.changeRoute();
  expect(outputDevice.running.size).toBe(0);
  returnToApp();
  await press("Play");
  await hear(800);
});
