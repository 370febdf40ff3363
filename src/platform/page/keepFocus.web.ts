const controls =
  "a[href], button, select, [role=button], [role=menuitem], [role=radio], [role=switch], [role=tab]";
const overlays = "dialog, [role=dialog], [role=alertdialog]";

const canTake = (control: HTMLElement) =>
  control.tabIndex >= 0 &&
  !control.matches(":disabled") &&
  !control.closest("[inert], [aria-hidden=true]") &&
  control.getClientRects().length > 0 &&
  getComputedStyle(control).visibility === "visible";

/** Never a field, which would bring up the keyboard. */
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

/** The nearest part of the page that is still there and has something to press. */
const findNear = (ancestors: Node[]) => {
  for (const one of ancestors) {
    const found = findIn(one);
    if (found) return found;
  }
  return undefined;
};

let focused: Element | undefined;
/** Where the user was before a dialog or a sheet asked them something. */
let outside: { control: HTMLElement; ancestors: Node[] } | undefined;

document.addEventListener("focusin", ({ target }) => {
  // What only holds a place for a field that is about to appear is nowhere to return to.
  if (!(target instanceof HTMLElement) || target.matches("[data-placeholder]")) return;
  focused = target;
  if (!target.closest(overlays)) outside = { control: target, ancestors: getAncestors(target) };
});

/** In place of a control that is gone. */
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

/** Sheets and new screens lead the focus themselves, and come first. */
const PATIENCE_MS = 500;
/** While the app waits for an answer nothing can take the focus. */
const TRIES = 20;

/**
 * When a control goes while it has the focus, as the row of a phrase that is taken out of its list, a neighbour gets
 * it. Else whoever works without a mouse would begin at the top of the page again.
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
