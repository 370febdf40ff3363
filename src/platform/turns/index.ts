/** Phones fetch what is asked for while the code runs, and want to know the root view at once. */
export function inTurns(steps: (() => void)[]): void {
  for (const step of steps) step();
}
