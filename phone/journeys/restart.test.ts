import { test } from "@jest/globals";
import { endApp, press, see, startApp } from "../app";
import { setRadio } from "../native/RNCNetInfo";
import { signIn } from "../signIn";

test("what the app knew is there without a network after it was ended", async () => {
  await signIn();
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
