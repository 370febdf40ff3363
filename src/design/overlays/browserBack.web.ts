// The browser's back button closes what is open over a screen, as the back key of phones does.

/** Marks the entry below the app's first one. Without it, going back from there would leave the page. */
const floor = { belowFirstScreen: true };

interface EntryList extends EventTarget {
  currentEntry?: { index: number } | null;
}
const { navigation: entries } = window as { navigation?: EntryList };

const onFloor = () => Boolean(window.history.state?.belowFirstScreen);
const position = () => entries?.currentEntry?.index;

let returning = false;
let lastPosition: number | undefined;

/** Goes back up to where the user was, without anyone noticing. */
function returnUp() {
  returning = true;
  window.history.forward();
  // There may be nothing to return to; the next press must count again.
  setTimeout(() => (returning = false), 300);
}

/** Asks those who listen to the Escape key, which stands for the back key here. */
function isTaken(): boolean {
  const dialog = document.querySelector("dialog[open]");
  const request = dialog
    ? new Event("cancel", { cancelable: true })
    : new KeyboardEvent("keydown", { key: "Escape", cancelable: true });
  (dialog ?? window).dispatchEvent(request);
  return request.defaultPrevented;
}

function onPopState(event: PopStateEvent) {
  const now = position();
  const isForward = now !== undefined && lastPosition !== undefined && now > lastPosition;
  lastPosition = now;
  if (returning) {
    returning = false;
    event.stopImmediatePropagation();
  } else if (!isForward && isTaken()) {
    event.stopImmediatePropagation();
    returnUp();
  } else if (onFloor()) {
    event.stopImmediatePropagation();
    window.history.back();
    // Still here: this page is the first of its tab.
    setTimeout(() => onFloor() && returnUp(), 300);
  }
}

if (window.history.state === null || onFloor()) {
  window.history.replaceState(floor, "");
  window.history.pushState({}, "");
}
lastPosition = position();
// New entries tell no popstate, and the press that follows them is not a forward one.
entries?.addEventListener("currententrychange", (event) => {
  if ((event as { navigationType?: string }).navigationType !== "traverse")
    lastPosition = position();
});
window.addEventListener("popstate", onPopState, { capture: true });
window.addEventListener("pageshow", (event) => event.persisted && onFloor() && returnUp());
