import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, beforeEach, expect, test } from "@jest/globals";
import { endApp, leaveApp, press, see, startApp, waitFor } from "../app";
import { isIos } from "../machine/phone";
import { notifications } from "../native/notifications";
import { signIn } from "../signIn";

type Fields = Record<string, unknown>;

/** Stands in for all outside services, and records what they receive. */
const sent: { path: string; body: Fields; text: string }[] = [];
let collector: Server;
let status = 200;

function answerTo(path: string): object {
  if (path.includes("/installations"))
    return { refreshToken: "r", authToken: { token: "t", expiresIn: "604800s" } };
  if (path.includes(":fetch"))
    return { state: "UPDATE", entries: { feature_linguistic_pipeline_lab: "true" } };
  return {};
}

beforeAll(async () => {
  collector = createServer(async (request, response) => {
    const parts: Buffer[] = [];
    for await (const part of request) parts.push(part as Buffer);
    const text = Buffer.concat(parts).toString();
    const path = request.url ?? "";
    if (status === 200)
      sent.push({ path, text, body: path.startsWith("/api/") ? {} : JSON.parse(text) });
    response.writeHead(status, { "content-type": "application/json" });
    response.end(JSON.stringify(answerTo(path)));
  });
  await new Promise<void>((resolve) => collector.listen(0, "127.0.0.1", resolve));
  const address = `http://127.0.0.1:${(collector.address() as AddressInfo).port}`;
  Object.assign(process.env, {
    EXPO_PUBLIC_AMPLITUDE_KEY: "amplitude-key",
    EXPO_PUBLIC_AMPLITUDE_URL: `${address}/amplitude`,
    EXPO_PUBLIC_CUSTOMERIO_CDP_API_KEY: "messaging-key",
    EXPO_PUBLIC_CUSTOMERIO_URL: address,
    EXPO_PUBLIC_FIREBASE_PROJECT_ID: "project",
    EXPO_PUBLIC_FIREBASE_URL: address,
    EXPO_PUBLIC_SENTRY_DSN: `${address.replace("//", "//public@")}/7`,
  });
});
afterAll(() => void collector.close());
beforeEach(() => {
  sent.length = 0;
  status = 200;
});

const events = () => sent.flatMap(({ body }) => (body.events ?? []) as Fields[]);
const messages = () => sent.filter(({ path }) => /^\/v1\/[it]$/.test(path)).map(({ body }) => body);
const seeEvent = (event: Fields) =>
  waitFor(() => expect(events()).toContainEqual(expect.objectContaining(event)));
const seeMessage = (message: Fields) =>
  waitFor(() => expect(messages()).toContainEqual(expect.objectContaining(message)));

async function openPhrase() {
  await press("Phrases");
  await press(/^Body/);
  await press(/Do you have pain in your back/);
  await see(/dolor.*espalda|duele.*espalda/i);
}

async function signOut() {
  await press("Live translate");
  await press("Settings");
  await press("Settings");
  await press("Sign out");
}

test("events reach the services, and pushed messages end with the session", async () => {
  await signIn();
  await openPhrase();
  await seeEvent({
    event_type: "TranslationLog",
    event_properties: expect.objectContaining({ targetCultureCode: "es-ES" }),
  });
  const device = { token: "address-of-this-phone", type: isIos ? "ios" : "android" };
  await seeMessage({
    event: "Device Created or Updated",
    userId: "u2",
    context: expect.objectContaining({ device }),
  });
  await seeMessage({
    event: "phrase_library_translation_made",
    userId: "u2",
    properties: { target_language: "es-ES" },
  });

  // Also if no request succeeds at that time, and no user signs in again.
  status = 503;
  await signOut();
  await see("Sign in");
  leaveApp();
  // A phone lets the app finish its writes.
  await new Promise((resolve) => machine.setTimeout(resolve, 1000));
  endApp();
  status = 200;
  await startApp();
  await seeMessage({
    event: "Device Deleted",
    userId: "u2",
    context: expect.objectContaining({ device }),
  });
  await seeEvent({ user_properties: { $unset: { OrganizationId: "-" } } });
});

test("remote settings enable the lab, and are kept without a network", async () => {
  await signIn();
  await press("Lab");
  endApp();
  status = 503;
  await startApp();
  await press("Lab");
});

test("a reported error arrives with its context", async () => {
  await signIn();
  const { FirebaseCrashlyticsLogger } =
    require("../../src/services/telemetry/FirebaseCrashlyticsLogger") as typeof import("../../src/services/telemetry/FirebaseCrashlyticsLogger");
  FirebaseCrashlyticsLogger.logAppError("TOKEN_REFRESH_ERROR", "The tokens weren't stored");
  await waitFor(() =>
    expect(sent.find(({ path }) => path === "/api/7/envelope/")?.text).toMatch(
      /"type":"TOKEN_REFRESH_ERROR","value":"The tokens weren't stored"/,
    ),
  );
});

test("the permission for messages isn't requested if none can be pushed", async () => {
  if (isIos) return;
  notifications.hasGoogleFile = false;
  await signIn();
  await openPhrase();
  await seeMessage({ event: "phrase_library_translation_made" });
  expect(notifications.timesAsked).toBe(0);
});
