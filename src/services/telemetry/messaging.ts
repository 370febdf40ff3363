import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogTypes";
import { messagingEventMap } from "#/services/telemetry/messagingEventMap";
import { outlets, unharmed } from "#/services/telemetry/outlets";

type Parameters = Record<string, unknown>;

const identityChanges = createPromiseQueue();
let eventUser: string | null = null;
let identifiedUser: string | null = null;
let pendingIdentityChanges = 0;

/** The user whose events may be forwarded; null holds them back. */
export function setCustomerIoEventUser(userId: string | null): void {
  eventUser = userId;
}

/**
 * Tells the messaging service who the user is, or that there is none. While one user replaces another no event is
 * sent, so that none is credited to the wrong one. Fails when the service did.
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

/** Forwards an analytics event when the messaging service is meant to hear of it. */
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
