/*
 * Two app processes run one after the other on the same phone, and the second must restore what
 * the first saved after it had gone to the background.
 */
import { expect, test } from "@jest/globals";
import { endApp, leaveApp, startApp } from "../app";

const start = async () => {
  await startApp();
  // Loaded after startApp, which resets the modules: an import at the top would not give the store
  // of the process that now runs.
  return require("../../src/core/store") as typeof import("../../src/core/store");
};
const settings = () =>
  require("../../src/state/settingsSection") as typeof import("../../src/state/settingsSection");

test("a change in the background is kept after the phone has ended the app", async () => {
  const first = await start();
  await first.persistor.restored;
  leaveApp();
  await new Promise((resolve) => machine.setTimeout(resolve, 500));
  first.store.dispatch(settings().setSoundPlaySpeed(0.8));
  // Gives the app a second to save, since endApp stops it without waiting for anything.
  await new Promise((resolve) => machine.setTimeout(resolve, 1000));
  endApp();
  const second = await start();
  await second.persistor.restored;
  expect(second.store.getState().settings.soundPlaySpeed).toBe(0.8);
});
