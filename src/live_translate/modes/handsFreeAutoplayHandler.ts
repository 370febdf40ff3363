/** Takes a new autoplay setting into a running conversation: true when it is in force there, null without one. */
export type HandsFreeAutoplayPreferenceHandler = (isOn: boolean) => Promise<boolean | null>;

let current: HandsFreeAutoplayPreferenceHandler | null = null;

/** For the conversation that is on screen. Gives the way to end it, which leaves a later one's alone. */
export function registerHandsFreeAutoplayPreferenceHandler(
  handler: HandsFreeAutoplayPreferenceHandler,
): () => void {
  current = handler;
  return () => {
    if (current === handler) current = null;
  };
}

/** The same for a screen that may lie under another one: only the one in front is asked. */
export const registerHandsFreeAutoplayPreferenceHandlerForContext = (
  { isScreenFocused }: { isScreenFocused: boolean },
  handler: HandsFreeAutoplayPreferenceHandler,
): (() => void) | undefined =>
  isScreenFocused ? registerHandsFreeAutoplayPreferenceHandler(handler) : undefined;

/** Whether the backend has to take a new setting into the conversation, or the next one begins with it. */
export const resolveHandsFreeAutoplayPreferenceUpdateTarget = (conversation: {
  conversationActive: boolean;
  sessionConnected: boolean;
}): "activeSession" | "local" =>
  conversation.conversationActive && conversation.sessionConnected ? "activeSession" : "local";

/** null when there is nobody to ask. */
export const requestHandsFreeAutoplayPreferenceUpdate = (
  isOn: boolean,
): Promise<boolean | null> | null => current && current(isOn);
