import { expect, test } from "@jest/globals";
import { answer, leaveApp, press, returnToApp, startApp, waitFor } from "../app";
import { dialogs } from "../native/dialogs";

test("what the app has to say while somebody looks elsewhere is there when they come back", async () => {
  await startApp();
  const { showDialog } =
    require("../../src/platform/dialog") as typeof import("../../src/platform/dialog");
  const closed: string[] = [];
  const ask = (title: string) =>
    showDialog({
      title,
      buttons: [{ text: "Fine", onPress: () => closed.push(title) }],
      cancelable: true,
      onDismiss: () => closed.push("nothing"),
    });
  leaveApp();
  ask("First");
  ask("Second");
  await new Promise((resolve) => machine.setTimeout(resolve, 500));
  returnToApp();
  await waitFor(() => expect(dialogs).toHaveLength(1));
  leaveApp();
  returnToApp();
  await answer("Fine");
  await waitFor(() => expect(dialogs.at(-1)?.title).toBe("Second"));
  await answer("Fine");
  expect(closed).toEqual(["First", "Second"]);
  expect(dialogs).toEqual([]);
});

test("who reads in large letters gets the app's own dialogs, one after the other", async () => {
  await startApp();
  const { store, persistor } =
    require("../../src/core/store") as typeof import("../../src/core/store");
  const { setTextScaleMultiplier } =
    require("../../src/state/settingsSection") as typeof import("../../src/state/settingsSection");
  const { showDialog } =
    require("../../src/platform/dialog") as typeof import("../../src/platform/dialog");
  await persistor.restored;
  store.dispatch(setTextScaleMultiplier(1.5));
  const closed: string[] = [];
  for (const title of ["First", "Second"])
    showDialog({ title, buttons: [{ text: `Close ${title}`, onPress: () => closed.push(title) }] });
  await press("Close First");
  await press("Close Second");
  expect(closed).toEqual(["First", "Second"]);
  expect(dialogs).toEqual([]);
});
