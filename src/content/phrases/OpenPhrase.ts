import { watchDoublePresses } from "#/design/buttons/doublePress";
import { Watched } from "#/platform/Watched";

export const NO_PHRASE = -1;

/** The open phrase of a list. Each row watches it for itself, so that a tap redraws only two rows. */
export class OpenPhrase extends Watched<number> {
  private readonly isDoublePress = watchDoublePresses();

  constructor() {
    super(NO_PHRASE);
  }

  press(labelId: number): void {
    if (!this.isDoublePress(labelId)) this.set(labelId === this.get() ? NO_PHRASE : labelId);
  }
}
