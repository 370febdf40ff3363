import { expect, test } from "@jest/globals";
import { waysTogether } from "../../server/hubs/ways";
import { frameBytes, isLoud } from "../../server/speech/wav";
import { control, press, see, waitFor } from "../app";
import { isIos } from "../machine/phone";
import { device } from "../native/expoSmall";
import { signIn } from "../signIn";
import { microphone } from "../sound/microphone";
import { heardSounds, speak } from "../sound/room";

for (const ways of waysTogether.linguistics) {
  test(`two speakers are translated online, with a hub that ${ways.join(", ")}`, async () => {
    await control.hubWays(ways);
    await control.flags({ feature_linguistic_pipeline_lab: true });
    await signIn();
    await press("Lab");
    await press("Start");
    await waitFor(() => expect(microphone.recorder).toBeDefined());
    await speak("Where does it hurt?");
    await see("¿Dónde le duele?");
    await waitFor(() => expect(heardSounds).not.toEqual([]));
  });
}

/** The milliseconds of loud sound that have reached the hub. */
async function countHeardMs(): Promise<number> {
  let ms = 0;
  for (const { direction, message } of await control.hubMessages("linguistics")) {
    const { arguments: [order] = [] } = message as { arguments?: { data?: string }[] };
    const sound = Buffer.from((direction === "in" && order?.data) || "", "base64");
    for (let at = 0; at < sound.length; at += frameBytes)
      if (isLoud(sound.subarray(at, at + frameBytes))) ms += 20;
  }
  return ms;
}

test("a sentence that starts during the first cue is heard completely", async () => {
  await control.flags({ feature_linguistic_pipeline_lab: true });
  await signIn();
  await press("Lab");
  await press("Start");
  await waitFor(() => expect(microphone.recorder).toBeDefined());
  // The sentence takes 800 ms, and the cue starts in the middle of it.
  await speak("No, it hurts.");
  await waitFor(async () => expect(await countHeardMs()).toBeGreaterThan(750));
});

test("the device recognizes, translates and speaks without the backend, once its models are there", async () => {
  if (isIos) device.osVersion = "18.1";
  microphone.permission = "Undetermined";
  await control.flags({ feature_linguistic_pipeline_lab: true });
  await signIn();
  await press("Lab");
  await press("Online mode");
  await press("Offline models");
  await press("Download missing models (3)");
  await see("Models processed: 3/3");
  await press("Go back");
  await press("Start");
  await waitFor(() => expect(microphone.recorder).toBeDefined());
  await speak("Where does it hurt?");
  await see("¿Dónde le duele?");
  await waitFor(() => expect(heardSounds).not.toEqual([]));
  expect(await control.hubMessages("linguistics")).toEqual([]);
});
