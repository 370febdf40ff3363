/** What can be pressed. */
const controls = "a, button, input, textarea, [tabindex]";

const getName = (control: Element) => control.getAttribute("aria-label") ?? control.textContent;

let pressed: Element | null = null;

/**
 * The second half of a double press is meant for what the first half hit. Screens change at once
 * here, so it would choose whatever has come up in the same place.
 */
document.addEventListener(
  "click",
  (event) => {
    const control = event.target instanceof Element ? event.target.closest(controls) : null;
    if (event.detail < 2) {
      pressed = control;
      return;
    }
    if (!pressed || control === pressed) return;
    // "Back" on the screen behind is what somebody wants who presses "Back" twice. The answer to a
    // question may be called like the button that asked it.
    if (control && !control.closest("dialog") && getName(control) === getName(pressed)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    // It has marked a word there, too.
    getSelection()?.removeAllRanges();
  },
  true,
);

export {};
