import { audioMode } from "../audioMode";
import "./doublePress";
import { keepFocus } from "./keepFocus";
import "./pressBySpace";
import "./radioKeys";
import type { Page } from "./types";

/** A screen slides in, and may have to load its code first. */
const FIRST_LOOK_MS = 350;
const LOOKS = 20;
const PAUSE_MS = 100;

/** Runs until the new screen's heading, or something else on it, has the focus. */
let timer: ReturnType<typeof setTimeout> | undefined;
keepFocus(() => timer !== undefined);

const isShown = (heading: HTMLElement) =>
  heading.getClientRects().length > 0 &&
  getComputedStyle(heading).visibility === "visible" &&
  !heading.closest("[aria-hidden=true], [inert]");

function look(looksLeft: number): void {
  timer = undefined;
  // The microphone would pick up the screen reader's words as the user's.
  if (audioMode.listening.get()) return;
  // A field or a sheet of the new screen may have taken the focus.
  if (document.activeElement !== document.body) return;
  const heading = [...document.querySelectorAll<HTMLElement>("h1, [role=heading]")].find(isShown);
  if (!heading) {
    if (looksLeft > 0) timer = setTimeout(() => look(looksLeft - 1), PAUSE_MS);
    return;
  }
  heading.tabIndex = -1;
  // Without a focus ring, since a heading can't be pressed.
  heading.style.outline = "none";
  heading.focus({ preventScroll: true });
}

export const page = {
  setLanguage: (culture) => {
    document.documentElement.lang = culture;
  },
  focusNewScreen: () => {
    clearTimeout(timer);
    timer = setTimeout(() => look(LOOKS), FIRST_LOOK_MS);
  },
  onUnfocusedPress: (press) => {
    const onKeyDown = (event: KeyboardEvent) => {
      const { key, repeat } = event;
      if (repeat || (key !== "Enter" && key !== " ")) return;
      const { activeElement } = document;
      // A heading may have the focus, too, but can't be pressed.
      if (activeElement instanceof HTMLElement && activeElement.tabIndex >= 0) return;
      event.preventDefault();
      press();
    };
    document.addEventListener("keydown", onKeyDown);
    return () => document.removeEventListener("keydown", onKeyDown);
  },
} satisfies Page;
