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

/** The app's messages to the hub that match. */
const told = async (is: (message: Message) => boolean) =>
  (await control.hubMessages("hands-free")).filter(
    ({ direction, message }) => direction === "in" && is(message as Message),
  );

test("leaving the app during a conversation closes the microphone", async () => {
  await press("Hands-free");
  await press("Start hands-free conversation");
  await answer("Got it");
  await waitFor(async () =>
    expect(await told(({ target }) => target === "StartSession")).toHaveLength(1),
  );
  // The user leaves at once: in the background Android runs no timer with which the app could check again.
  await waitFor(() => expect(microphone.recorder).toBeDefined());
  leaveApp();
  await waitFor(() => expect(microphone.recorder).toBeUndefined());
  await new Promise((resolve) => machine.setTimeout(resolve, 2000));
  // The app has closed its connection properly.
  expect(await told(({ type }) => type === 7)).toHaveLength(1);
});
