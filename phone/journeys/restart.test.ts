import { test } from "@jest/globals";
import { endApp, press, see, startApp, type } from "../app";
import { setRadio } from "../native/RNCNetInfo";

test("what the app knew is there without a network after it was ended", async () => {
  await startApp();
  await press("Sign in");
  await type(/email/i, "bo@clinic.example");
  await press("Continue");
  await type(/password/i, "test1234");
  await press("Sign in");
  await press("Phrases");
  await press(/^Body/);
  await see(/Do you have pain in your back/);
  endApp();
  setRadio(false);
  await startApp();
  await press("Phrases");
  await press(/^Body/);
  await press(/Do you have pain in your back/);
  await see(/dolor.*espalda|duele.*espalda/i);
});
