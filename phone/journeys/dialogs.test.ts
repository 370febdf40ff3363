/*
 * Opens two dialogs while the app is in the background and follows them through a return, another
 * absence and two presses, to show that they appear singly and in order.
 */
import { expect, test } from "@jest/globals";
import { answer, leaveApp, returnToApp, startApp, waitFor } from "../app";
import { dialogs } from "../native/dialogs";

test("a dialog that opens while the app is in the background is there when the user returns", async () => {
  await startApp();
  const { showDialog } =
    require("../../src/platform/dialog") as typeof import("../../src/platform/dialog");
  const closed: string[] = [];
  const ask = (title: string) =>
    showDialog({
      title,
      buttons: [{ text: "Fine", onPress: () => closed.push(title) }],
      cancelable: true,
      // Puts a dismissal into the same list as the presses, so a dialog that closes without an
      // answer would break the final comparison.
      onDismiss: () => closed.push("nothing"),
    });
  leaveApp();
  ask("First");
  ask("Second");
  await new Promise((resolve) => machine.setTimeout(resolve, 500));
  returnToApp();
  // Two were asked for, but only the first may be open; the second waits for its answer.
  await waitFor(() => expect(dialogs).toHaveLength(1));
  leaveApp();
  returnToApp();
  await answer("Fine");
  await waitFor(() => expect(dialogs.at(-1)?.title).toBe("Second"));
  await answer("Fine");
  expect(closed).toEqual(["First", "Second"]);
  expect(dialogs).toEqual([]);
});
