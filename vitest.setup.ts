import "fake-indexeddb/auto";
import { afterAll, vi } from "vitest";

// Browser features that jsdom lacks.
if (typeof window !== "undefined") {
  window.matchMedia ??= ((query: string) => ({
    matches: false,
    media: query,
    onchange: null,
    addListener() {},
    removeListener() {},
    addEventListener() {},
    removeEventListener() {},
    dispatchEvent: () => false,
  })) as typeof window.matchMedia;
  window.ResizeObserver ??= class {
    observe() {}
    unobserve() {}
    disconnect() {}
  };
}
vi.stubGlobal("__DEV__", true);
vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);

// Clears the app's timers at the end of a test file, since its page no longer exists then.
const { clearTimeout } = globalThis;
const waiting = new Set<NodeJS.Timeout>();
let isOver = false;
for (const name of ["setTimeout", "setInterval"] as const) {
  const start = globalThis[name] as (...args: unknown[]) => NodeJS.Timeout;
  const remember = (...args: unknown[]) => {
    const timer = start(...args);
    if (isOver) clearTimeout(timer);
    else waiting.add(timer);
    return timer;
  };
  Object.assign(globalThis, { [name]: Object.assign(remember, start) });
}
afterAll(() => {
  isOver = true;
  waiting.forEach(clearTimeout);
});
