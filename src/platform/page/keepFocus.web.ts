const controls =
  "a[href], button, select, [role=button], [role=menuitem], [role=radio], [role=switch], [role=tab]";
const overlays = "dialog, [role=dialog], [role=alertdialog]";

const canTake = (control: HTMLElement) =>
  control.tabIndex >= 0 &&
  !control.matches(":disabled") &&
  !control.closest("[inert], [aria-hidden=true]") &&
  control.getClientRects().length > 0 &&
  getComputedStyle(control).visibility === "visible";

/** Finds a control in the node. Never a text field, which would open the keyboard. */
function findIn(node: Node | null, isLastWanted = false): HTMLElement | undefined {
  if (!(node instanceof HTMLElement) || !node.isConnected) return undefined;
  const found = [...node.querySelectorAll<HTMLElement>(controls)].filter(canTake);
  if (node.matches(controls) && canTake(node)) found.unshift(node);
  return found.at(isLastWanted ? -1 : 0);
}

function getAncestors(node: Node): Node[] {
  const found: Node[] = [];
  for (let at: Node | null = node; at && at !== document.body; at = at.parentNode) found.push(at);
  return found;
}

/** Finds a control in the nearest ancestor that is still on the page. */
const findNear = (ancestors: Node[]) => {
  for (const one of ancestors) {
    const found = findIn(one);
    if (found) return found;
  }
  return undefined;
};

let focused: Element | undefined;
/** The control that had the focus before a dialog or a sheet opened. */
let outside: { control: HTMLElement; ancestors: Node[] } | undefined;

document.addEventListener("focusin", ({ target }) => {
  // Skips the invisible field that only opens the keyboard (`keyboard.invite`).
  if (!(target instanceof HTMLElement) || target.matches("[data-placeholder]")) return;
  focused = target;
  if (!target.closest(overlays)) outside = { control: target, ancestors: getAncestors(target) };
});

/** Returns a function that finds the control to focus in place of a removed one. */
function findNext({ removedNodes, target, nextSibling, previousSibling }: MutationRecord) {
  const isOverlay = [...removedNodes].some(
    (node) => node instanceof Element && (node.matches(overlays) || node.querySelector(overlays)),
  );
  if (!isOverlay) {
    const ancestors = getAncestors(target);
    return () => findIn(nextSibling) ?? findIn(previousSibling, true) ?? findNear(ancestors);
  }
  const before = outside;
  return () => {
    if (!before) return undefined;
    const { control, ancestors } = before;
    if (control.isConnected) return canTake(control) ? control : undefined;
    return findNear(ancestors);
  };
}

/** Sheets and new screens move the focus themselves, and take precedence. */
const PATIENCE_MS = 500;
/** All controls may be disabled while the app waits for a response, so it tries again. */
const TRIES = 20;

/**
 * When a focused control is removed, such as a phrase's row, moves the focus to its neighbour. Otherwise keyboard users
 * would start at the top of the page again.
 */
export function keepFocus(isLedElsewhere: () => boolean): void {
  const isLost = () => document.activeElement === document.body;
  const lead = (find: () => HTMLElement | undefined, triesLeft: number) => {
    if (!isLost() || isLedElsewhere()) return;
    const next = find();
    if (next) next.focus({ preventScroll: true });
    else if (triesLeft > 0) setTimeout(() => lead(find, triesLeft - 1), PATIENCE_MS);
  };
  new MutationObserver((records) => {
    const gone = focused;
    if (!gone || gone.isConnected || !isLost()) return;
    focused = undefined;
    const record = records.find(({ removedNodes }) =>
      [...removedNodes].some((node) => node.contains(gone)),
    );
    if (!record) return;
    const find = findNext(record);
    setTimeout(() => lead(find, TRIES), PATIENCE_MS);
  }).observe(document, { childList: true, subtree: true });
}
