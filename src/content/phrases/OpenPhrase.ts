import { watchDoublePresses } from "#/design/buttons/doublePress";

export const NO_PHRASE = -1;

/** Which phrase of a list is open: one at most. Each row asks for itself, so that a tap redraws two of them. */
export class OpenPhrase {
  private labelId = NO_PHRASE;
  private readonly listeners = new Set<() => void>();
  private readonly isDoublePress = watchDoublePresses();

  get = (): number => this.labelId;

  set = (labelId: number): void => {
    if (labelId === this.labelId) return;
    this.labelId = labelId;
    for (const listener of this.listeners) listener();
  };

  press(labelId: number): void {
    if (!this.isDoublePress(labelId)) this.set(labelId === this.labelId ? NO_PHRASE : labelId);
  }

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };
}
