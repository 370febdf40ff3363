import { test } from "@jest/globals";
import { endApp, press, see, startApp, type } from "../app";
import { signIn } from "../signIn";

test("the phrases of a new playlist are in the library, also after a restart of the app", async () => {
  await signIn();
  await press("Library");
  await press("Create playlist");
  await type("Playlist name", "My round");
  await press("Create playlist");
  await press("Add phrases");
  await press(/^Pain/);
  await press(/Where does it hurt\?/);
  await press(/Are you tired\?/);
  await press("Done");
  await press("Go back");
  await see(/^My round/);
  endApp();
  await startApp();
  await press("Library");
  await press(/^My round/);
  await press("Where does it hurt?");
  await see("¿Dónde le duele?");
});
