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

/** null when there is nobody to ask. */
export const requestHandsFreeAutoplayPreferenceUpdate = (
  isOn: boolean,
): Promise<boolean | null> | null => current && current(isOn);
