import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogTypes";
import { messagingEventMap } from "#/services/telemetry/messagingEventMap";
import { outlets, unharmed } from "#/services/telemetry/outlets";

type Parameters = Record<string, unknown>;

const identityChanges = createPromiseQueue();
let eventUser: string | null = null;
let identifiedUser: string | null = null;
let pendingIdentityChanges = 0;

/** Sets the user whose events are forwarded. null stops forwarding. */
export function setCustomerIoEventUser(userId: string | null): void {
  eventUser = userId;
}

/**
 * Identifies the user to the messaging service; null for none. Meanwhile no events are sent, so that none is credited to
 * the wrong user. Rejects if the service fails.
 */
export async function syncCustomerIoIdentity(
  userId: string | null,
  traits: Parameters,
): Promise<void> {
  const isChange = pendingIdentityChanges > 0 || userId === null || userId !== identifiedUser;
  if (isChange) pendingIdentityChanges += 1;
  try {
    await identityChanges.add(async () => {
      const previous = identifiedUser;
      if (previous !== userId) identifiedUser = null;
      if (userId === null || (previous !== null && previous !== userId))
        await outlets.customerIo.clearIdentify();
      if (userId === null) return;
      await outlets.customerIo.identify(userId, traits);
      identifiedUser = userId;
    });
  } finally {
    if (isChange) pendingIdentityChanges -= 1;
  }
}

function isOwnTranslation({ translationBlocked, liveTranslateMode }: Parameters): boolean {
  return translationBlocked !== true && liveTranslateMode !== "back-translation";
}

function pickProperties(
  pairs: Record<string, string>,
  parameters: Parameters,
): Record<string, string> {
  const picked: Record<string, string> = {};
  for (const [property, parameter] of Object.entries(pairs)) {
    const value = parameters[parameter];
    const text = typeof value === "string" ? value.trim() : "";
    if (text && text !== "none") picked[property] = text;
  }
  return picked;
}

/** Forwards an analytics event to the messaging service if `messagingEventMap` contains it. */
export async function trackCustomerIoEvent(
  name: string,
  parameters: Parameters = {},
): Promise<void> {
  if (pendingIdentityChanges > 0 || eventUser === null || eventUser !== identifiedUser) return;
  const event = Object.hasOwn(messagingEventMap, name) ? messagingEventMap[name] : undefined;
  if (!event) return;
  if (name === AmplitudeLogTypes.LIVE_TRANSLATE_TRANSLATION_MADE && !isOwnTranslation(parameters))
    return;
  const properties = pickProperties(event.properties ?? {}, parameters);
  await unharmed(() =>
    Object.keys(properties).length > 0
      ? outlets.customerIo.track(event.name, properties)
      : outlets.customerIo.track(event.name),
  );
}
