// The browser's back button closes what is open over a screen, as the back key of phones does.

/** Marks the entry below the app's first one. Without it, going back from there would leave the page. */
const floor = { belowFirstScreen: true };

interface Entry {
  key: string;
  /** Follows when entries are added or dropped; -1 when this one is gone. */
  index: number;
}
interface EntryList extends EventTarget {
  currentEntry?: Entry | null;
}
const { history, navigation: entries } = window as Window & { navigation?: EntryList };

const here = () => entries?.currentEntry ?? undefined;
const onFloor = () => Boolean(history.state?.belowFirstScreen);

/** Where the user is. Presses that are used otherwise lead back to it. */
let home = here();
let lastIndex = home?.index;
let returning = false;

/** Whose time each entry is from. */
const sessions = new Map<string, number>();
let session = 0;

function settle() {
  home = here();
  lastIndex = home?.index;
  if (home) sessions.set(home.key, session);
}

/** Another user has come, or the last one gone: the button passes over what was open until now. */
export function beginHistory(): void {
  session++;
  settle();
}

/** The app's own steps through its history are no presses of the button. */
let isOwnStep = false;
const go = history.go.bind(history);
history.go = (steps) => {
  isOwnStep = true;
  // There may be nothing to go to; the next press must count again.
  setTimeout(() => (isOwnStep = false), 1000);
  go(steps);
};

/** Goes back to where the user was, without anyone noticing. */
function returnHome() {
  returning = true;
  setTimeout(() => (returning = false), 300);
  const steps = home && home.index >= 0 ? home.index - (here()?.index ?? 0) : 1;
  if (steps !== 0) go(steps);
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
  const entry = here();
  const isForward = entry && lastIndex !== undefined && entry.index > lastIndex;
  lastIndex = entry?.index;
  if (returning) {
    returning = false;
    event.stopImmediatePropagation();
    return;
  }
  if (isOwnStep) {
    isOwnStep = false;
    settle();
    return;
  }
  const isOver = onFloor() || (entry && (sessions.get(entry.key) ?? session) !== session);
  if (isForward ? isOver : isTaken()) {
    event.stopImmediatePropagation();
    returnHome();
  } else if (isOver) {
    event.stopImmediatePropagation();
    history.back();
    // Still here: this page is the first of its tab.
    setTimeout(() => onFloor() && here()?.key === entry?.key && returnHome(), 300);
  } else settle();
}

if (history.state === null || onFloor()) {
  history.replaceState(floor, "");
  history.pushState({}, "");
}
settle();
// New entries tell no popstate.
entries?.addEventListener("currententrychange", (event) => {
  if ((event as { navigationType?: string }).navigationType !== "traverse") settle();
});
window.addEventListener("popstate", onPopState, { capture: true });
window.addEventListener("pageshow", (event) => event.persisted && onFloor() && returnHome());
