const controls = "a, button, input, textarea, [tabindex]";

const getName = (control: Element) => control.getAttribute("aria-label") ?? control.textContent;

let pressed: Element | null = null;

/**
 * Ignores the second click of a double press if it hits another control than the first one. Screens change at once
 * here, so it would press whatever has appeared in the same place.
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
    // Pressing "Back" twice is meant to go back twice, so a control of the same name counts. In a dialog it doesn't:
    // the button that answers a question may have the name of the one that asked it.
    if (control && !control.closest("dialog") && getName(control) === getName(pressed)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    // The double press has also selected a word there.
    getSelection()?.removeAllRanges();
  },
  true,
);

export {};
