/**
 * Applies a new autoplay setting to the running conversation. Gives false if that is refused, and null without a
 * conversation.
 */
export type HandsFreeAutoplayPreferenceHandler = (isOn: boolean) => Promise<boolean | null>;

let current: HandsFreeAutoplayPreferenceHandler | null = null;

/**
 * Registers the handler of the visible conversation. The returned function unregisters it, unless a later one has
 * replaced it.
 */
export function registerHandsFreeAutoplayPreferenceHandler(
  handler: HandsFreeAutoplayPreferenceHandler,
): () => void {
  current = handler;
  return () => {
    if (current === handler) current = null;
  };
}

/** Gives null without a registered handler. */
export const requestHandsFreeAutoplayPreferenceUpdate = (
  isOn: boolean,
): Promise<boolean | null> | null => current && current(isOn);
