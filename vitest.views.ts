import { cleanup, configure } from "@testing-library/react";
import { afterEach } from "vitest";

// As long as it takes on a busy machine; what is there at once costs nothing.
configure({ asyncUtilTimeout: 5000 });

// Kept before a test replaces it with its own clock.
const nextTurn = globalThis.setImmediate;

/** What a test drew goes with it, and React finishes while there is still a page to finish on. */
afterEach(async () => {
  cleanup();
  for (let turn = 0; turn < 3; turn++) await new Promise((done) => nextTurn(done));
});
