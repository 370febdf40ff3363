let pressed: number | undefined;

/**
 * A conversation opens the microphone by itself only after a press in the app. This remembers the press, which
 * neither a reload nor an address can bring back.
 */
export function notePressedStart(cycleId: number | undefined): void {
  pressed = cycleId;
}

/** Whether the screen of this cycle may start its conversation. Says so once. */
export function takePressedStart(cycleId: number | undefined): boolean {
  const isPressed = cycleId !== undefined && cycleId === pressed;
  if (isPressed) pressed = undefined;
  return isPressed;
}
