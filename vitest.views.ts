import { cleanup, configure } from "@testing-library/react";
import { afterEach } from "vitest";

// Enough for a busy machine. Waiting ends as soon as the element is found.
configure({ asyncUtilTimeout: 5000 });

// Saved before a test replaces it with a fake clock.
const nextTurn = globalThis.setImmediate;

/** Unmounts what the test has rendered, and lets React finish while the page still exists. */
afterEach(async () => {
  cleanup();
  for (let turn = 0; turn < 3; turn++) await new Promise((done) => nextTurn(done));
});
