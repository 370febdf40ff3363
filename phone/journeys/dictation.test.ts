/*
 * Types a sentence, dictates another into the same field and checks that the second is appended
 * after a space instead of replacing the first.
 */
import { expect, test } from "@jest/globals";
import { control, press, read, see, type, waitFor } from "../app";
import { signIn } from "../signIn";
import { microphone } from "../sound/microphone";
import { speak } from "../sound/room";

test("dictated text follows the typed text", async () => {
  microphone.permission = "Granted";
  await control.utterances([{ text: "Please wait here.", languageCode: "en-US" }]);
  await signIn();
  await press("Settings");
  await press("Dictation");
  await type("Dictation", "The doctor is coming.");
  await press(/^Tap the microphone to speak/);
  await waitFor(() => expect(microphone.recorder).toBeDefined());
  await speak("Please wait here.");
  // The counter shows that the dictated text has arrived: 21 typed characters, a space and 17
  // dictated ones make 39.
  await see("39/3000");
  expect(await read("Dictation")).toBe("The doctor is coming. Please wait here.");
});
