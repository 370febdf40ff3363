import { expect, test } from "@jest/globals";
import { control, press, see } from "../app";
import { signIn } from "../signIn";

test("a user signs in by password and opens a phrase", async () => {
  await signIn();
  await press("Phrases");
  await press(/^Body/);
  await press(/Do you have pain in your back/);
  await see(/dolor.*espalda|duele.*espalda/i);
  expect(await control.requests("POST", "/api/account/login")).toHaveLength(1);
});
