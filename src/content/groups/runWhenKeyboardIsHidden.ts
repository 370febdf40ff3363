import { keyboard } from "#/platform/keyboard";
import { target } from "#/platform/target";

const LONGEST_WAIT_MS = 250;

/** iOS draws a new screen or sheet in the wrong place while its keyboard slides away. */
export function runWhenKeyboardIsHidden(action: () => void): void {
  if (target !== "ios" || !keyboard.isVisible()) {
    action();
    return;
  }
  const run = () => {
    stopListening();
    clearTimeout(timer);
    action();
  };
  const stopListening = keyboard.subscribe({ onWillHide: run, onDidHide: run });
  const timer = setTimeout(run, LONGEST_WAIT_MS);
  keyboard.dismiss();
}
