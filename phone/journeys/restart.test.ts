import { test } from "@jest/globals";
import { endApp, press, see, seeOn, startApp, turnOn } from "../app";
import { untilHalfSaved } from "../native/ExpoSQLite";
import { setRadio } from "../native/RNCNetInfo";
import { signIn } from "../signIn";

test("an app that is ended while it saves has all data when it starts again without a network", async () => {
  await signIn();
  await press("Settings");
  await press("Settings");
  await turnOn("Show both languages");
  await press("Go back");

  await press("Phrases");
  const languages = ["French", "German", "Swedish"];
  for (const [at, language] of languages.entries()) {
    await press(/^Choose patient language/);
    const halfSaved = untilHalfSaved(1 + 2 * at);
    await press(language);
    await halfSaved;
    endApp();
    await startApp();
    await press("Phrases");
  }
  endApp();
  setRadio(false);

  await startApp();
  await press("Settings");
  await press("Settings");
  await seeOn("Show both languages");
  await press("Go back");
  await press("Phrases");
  await press(/^Body/);
  await press("Do you have pain in your back?");
  await see("¿Le duele la espalda?");
});
