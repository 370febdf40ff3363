import { expect, test } from "@jest/globals";
import { control, leaveApp, returnToApp, see, startApp } from "../app";
import { management } from "../native/ManagedAppConfig";

const ward = { loginUsername: "North Ward", loginPassword: "test1234" };

test("a ward's phone signs in automatically", async () => {
  management.config = ward;
  await startApp();
  await see("Library");
  const [login] = await control.requests("POST", "/api/account/login");
  expect(login?.body).toEqual({ username: "North Ward", password: "test1234" });
});

test("a phone that becomes managed signs in when the app returns to the foreground", async () => {
  await startApp();
  await see("Create free account");
  leaveApp();
  management.config = ward;
  returnToApp();
  await see("Library");
});
