import { expect, test } from "@jest/globals";
import { answer, control, press, see, waitFor } from "../app";
import { signIn } from "../signIn";
import { microphone } from "../sound/microphone";
import { speak } from "../sound/room";

const path = "/api/language-detection/audio";

test("a patient's voice is sent as a file, once more after a failure", async () => {
  microphone.permission = "Granted";
  await control.next({ path, status: 500 });
  await signIn();
  await press("Library");
  await press(/Spanish/);
  await press("Detect language by voice");
  await press("Start listening");
  await waitFor(() => expect(microphone.recorder).toBeDefined());
  await speak("Estou com muita dor de cabeça desde ontem de manhã.");
  await press("Done");
  await answer("Try again");
  await see("93%");
  const [first, second] = await control.requests("POST", path);
  expect(first?.body).toMatchObject({ fileName: "audio.wav", contentType: "audio/wav" });
  expect(second?.body).toEqual(first?.body);
});
