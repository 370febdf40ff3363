// Lets the browser's back button close sheets and dialogs, like the back key of phones.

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

/** The current history entry. After a press that has closed something, the browser returns to it. */
let home = here();
let lastIndex = home?.index;
let returning = false;

/** The session in which each entry was added. */
const sessions = new Map<string, number>();
let session = 0;

function settle() {
  home = here();
  lastIndex = home?.index;
  if (home) sessions.set(home.key, session);
}

/** Called at a sign-in and a sign-out, so that the button skips the former user's screens. */
export function beginHistory(): void {
  session++;
  settle();
}

/** Set while the app itself moves through the history, which isn't a press of the button. */
let isOwnStep = false;
const go = history.go.bind(history);
history.go = (steps) => {
  isOwnStep = true;
  // Reset after a while, since there may be no entry to move to.
  setTimeout(() => (isOwnStep = false), 1000);
  go(steps);
};

/** Returns to the current entry without changing the screen. */
function returnHome() {
  returning = true;
  setTimeout(() => (returning = false), 300);
  const steps = home && home.index >= 0 ? home.index - (here()?.index ?? 0) : 1;
  if (steps !== 0) go(steps);
}

/** Sends an Escape key event, which closes what is open. Tells whether something has handled it. */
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
