let pressed: number | undefined;

/**
 * Remembers a press on the start button. Only after such a press does a conversation open the microphone by itself,
 * never after a reload or from an address.
 */
export function notePressedStart(cycleId: number | undefined): void {
  pressed = cycleId;
}

/** Gives true once, for the cycle of that press. */
export function takePressedStart(cycleId: number | undefined): boolean {
  const isPressed = cycleId !== undefined && cycleId === pressed;
  if (isPressed) pressed = undefined;
  return isPressed;
}
