import { watchDoublePresses } from "#/design/buttons/doublePress";
import { Watched } from "#/platform/Watched";

export const NO_PHRASE = -1;

/** Which phrase of a list is open: one at most. Each row asks for itself, so that a tap redraws two of them. */
export class OpenPhrase extends Watched<number> {
  private readonly isDoublePress = watchDoublePresses();

  constructor() {
    super(NO_PHRASE);
  }

  press(labelId: number): void {
    if (!this.isDoublePress(labelId)) this.set(labelId === this.get() ? NO_PHRASE : labelId);
  }
}
