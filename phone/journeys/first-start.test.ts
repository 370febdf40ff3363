import { expect, test } from "@jest/globals";
import { control, press, see, startApp, type } from "../app";

test("a user signs in by password and opens a phrase", async () => {
  await startApp();
  await press("Sign in");
  await type(/email/i, "bo@clinic.example");
  await press("Continue");
  await type(/password/i, "test1234");
  await press("Sign in");
  await press("Phrases");
  await press(/^Body/);
  await press(/Do you have pain in your back/);
  await see(/dolor.*espalda|duele.*espalda/i);
  expect(await control.requests("POST", "/api/account/login")).toHaveLength(1);
});
