import "fake-indexeddb/auto";
import { vi } from "vitest";

// What jsdom lacks of a browser.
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
