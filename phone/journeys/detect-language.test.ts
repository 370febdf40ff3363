/*
 * Both journeys record a patient's sentence and have its language detected, once with a failing
 * server and once with a failing disk. After the failure the same screen must still lead to the
 * result, "93%".
 */
import { rmSync, writeFileSync } from "node:fs";
import { expect, test } from "@jest/globals";
import { answer, control, press, see, waitFor } from "../app";
import { folders } from "../machine/phone";
import { signIn } from "../signIn";
import { microphone } from "../sound/microphone";
import { speak } from "../sound/room";

/**
 * Shared by the planned failure and the lookup of requests, which have to mean the same endpoint.
 */
const path = "/api/language-detection/audio";

async function openDetection(): Promise<void> {
  microphone.permission = "Granted";
  await signIn();
  await press("Library");
  await press(/Spanish/);
  await press("Detect language by voice");
}

async function sayWhatHurts(): Promise<void> {
  await press("Start listening");
  await waitFor(() => expect(microphone.recorder).toBeDefined());
  await speak("Estou com muita dor de cabeça desde ontem de manhã.");
  await press("Done");
}

test("a recording of the patient is sent as a file, and again after a failure", async () => {
  await control.next({ path, status: 500 });
  await openDetection();
  await sayWhatHurts();
  await answer("Try again");
  await see("93%");
  const [first, second] = await control.requests("POST", path);
  expect(first?.body).toMatchObject({ fileName: "audio.wav", contentType: "audio/wav" });
  // The second request must carry the same body as the first: trying again sends the recording
  // that exists and doesn't need the patient to speak once more.
  expect(second?.body).toEqual(first?.body);
});

test("the microphone works again after a recording that couldn't be saved", async () => {
  await openDetection();
  const incoming = `${folders.cache}/incoming`;
  rmSync(incoming, { recursive: true, force: true });
  // A plain file now has the name of the folder, so nothing can be saved inside it, and the
  // recording fails at that step.
  writeFileSync(incoming, "in the way");
  await sayWhatHurts();
  await answer("OK");
  // With the file gone the folder can be created again, and the second recording has to succeed
  // without a restart of the app.
  rmSync(incoming);
  await sayWhatHurts();
  await see("93%");
});
