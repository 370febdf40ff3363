import { beforeEach, expect, test } from "@jest/globals";
import { answer, control, leaveApp, press, waitFor } from "../app";
import { signIn } from "../signIn";
import { microphone } from "../sound/microphone";

beforeEach(async () => {
  microphone.permission = "Granted";
  await signIn();
  await press("Live translate");
});

/** A hub says goodbye to those who take their leave. */
const leaves = async (hub: "hands-free" | "live-transcription") =>
  (await control.hubMessages(hub)).filter(
    ({ direction, message }) => direction === "in" && (message as { type?: number }).type === 7,
  ).length;

test("whoever leaves the app in a conversation isn't listened to any longer", async () => {
  await press("Hands-free");
  await press("Start hands-free conversation");
  await answer("Got it");
  // At once: Android would run no timer by which the app could look again later.
  await waitFor(() => expect(microphone.recorder).toBeDefined());
  leaveApp();
  await waitFor(() => expect(microphone.recorder).toBeUndefined());
  await new Promise((resolve) => machine.setTimeout(resolve, 2000));
  expect(await leaves("hands-free")).toBe(1);
});
