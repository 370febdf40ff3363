import { beforeEach, expect, test } from "@jest/globals";
import { answer, control, leaveApp, press, waitFor } from "../app";
import { signIn } from "../signIn";
import { microphone } from "../sound/microphone";

beforeEach(async () => {
  microphone.permission = "Granted";
  await signIn();
  await press("Live translate");
});

type Message = { target?: string; type?: number };

/** What of this kind the app has told the hub. */
const told = async (is: (message: Message) => boolean) =>
  (await control.hubMessages("hands-free")).filter(
    ({ direction, message }) => direction === "in" && is(message as Message),
  );

test("whoever leaves the app in a conversation isn't listened to any longer", async () => {
  await press("Hands-free");
  await press("Start hands-free conversation");
  await answer("Got it");
  await waitFor(async () =>
    expect(await told(({ target }) => target === "StartSession")).toHaveLength(1),
  );
  // At once: Android would run no timer by which the app could look again later.
  await waitFor(() => expect(microphone.recorder).toBeDefined());
  leaveApp();
  await waitFor(() => expect(microphone.recorder).toBeUndefined());
  await new Promise((resolve) => machine.setTimeout(resolve, 2000));
  // A hub is said goodbye to by those who take their leave.
  expect(await told(({ type }) => type === 7)).toHaveLength(1);
});
