import { randomId } from "#/platform/crypto";
import { pushMessages } from "#/platform/pushMessages";
import { wait } from "#/platform/scheduling/wait";
import { storage } from "#/platform/storage";
import { target } from "#/platform/target";
import { appVersion } from "#/services/deviceInfo";
import { EnvironmentConfig } from "#/services/environment";
import { type TelemetryOutlets, unharmed } from "#/services/telemetry/outlets";
import { Outbox } from "./Outbox";

let person: string | null = null;

const server = process.env.EXPO_PUBLIC_CUSTOMERIO_URL || "https://cdp-eu.customer.io";

interface Message {
  type: "identify" | "track";
  [field: string]: unknown;
}

/** Sent as plain text, for which browsers need no preflight request. */
const outbox = new Outbox<Message>("customerIo", 1, ([message]) =>
  fetch(`${server}/v1/${message?.type.charAt(0)}`, {
    method: "POST",
    headers: { "Content-Type": "text/plain" },
    body: JSON.stringify({
      ...message,
      writeKey: EnvironmentConfig.CUSTOMERIO_CDP_API_KEY,
      sentAt: new Date(),
    }),
  }),
);

/** Each message has its user's id, since another user may have signed in by the time it is sent. */
function send(userId: string, type: Message["type"], content: object, context?: object): void {
  outbox.add({
    type,
    userId,
    ...content,
    messageId: randomId(),
    timestamp: new Date(),
    context: { app: { version: appVersion }, ...context },
  });
}

const REGISTRATION_KEY = "lumaro.pushRegistration";

/** The user whose messages are pushed to this device, and the device's push token. */
interface Registration {
  userId: string;
  token: string;
}

const sendDevice = (event: string, { userId, token }: Registration) =>
  send(userId, "track", { event }, { device: { token, type: target } });

async function register(registration: Registration): Promise<void> {
  if (registration.userId !== person) return;
  await storage.setItem(REGISTRATION_KEY, JSON.stringify(registration));
  sendDevice("Device Created or Updated", registration);
}

/** Ends the registration of a former user, whose messages would otherwise appear on this device. */
async function endFormerRegistration(): Promise<void> {
  const registration = JSON.parse(
    (await storage.getItem(REGISTRATION_KEY)) ?? "null",
  ) as Registration | null;
  if (!registration || registration.userId === person) return;
  sendDevice("Device Deleted", registration);
  await storage.removeMany([REGISTRATION_KEY]);
}

/** If the build lacks Google's configuration file, Android refuses a push token at once. */
const REFUSED_WITHIN_MS = 1000;

export const customerIo: TelemetryOutlets["customerIo"] = {
  // Nothing to do: the outbox has already started, to send messages of the last run.
  initialize() {},
  identify(userId, traits) {
    person = userId;
    send(userId, "identify", { traits });
    void unharmed(endFormerRegistration);
  },
  clearIdentify() {
    person = null;
    void unharmed(endFormerRegistration);
  },
  track(event, properties) {
    if (person !== null) send(person, "track", { event, properties });
  },
  // The service only uses screens for messages inside the app, which need its native package.
  screen() {},
  async showPromptForPushNotifications() {
    const userId = person;
    const address = pushMessages.address();
    await Promise.race([address, wait(REFUSED_WITHIN_MS)]);
    if (userId === null || !(await pushMessages.requestPermission())) return;
    // Without a network the token comes late or never, so the caller doesn't wait for it.
    void unharmed(async () => register({ userId, token: await address }));
  },
};
