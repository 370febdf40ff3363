import { expect, test } from "@jest/globals";
import type { ReactTestInstance } from "react-test-renderer";
import { findField, press, see, startApp, waitFor } from "../app";
import { hideKeyboard, showKeyboard } from "../native/keyboard";

/** What decides how high all that a field stands in is. */
function heightsAround(field: ReactTestInstance): unknown[] {
  const heights: unknown[] = [];
  for (let frame = field.parent; frame; frame = frame.parent) {
    const { flex, height, paddingBottom = 0 } = Object.assign({}, ...[frame.props.style].flat(9));
    if (typeof frame.type === "string") heights.push({ flex, height, paddingBottom });
  }
  return heights;
}

test("a form makes room for the keyboard, and takes it back", async () => {
  await startApp();
  await press("Sign in");
  const field = await findField(/email/i);
  const atFirst = heightsAround(field);
  showKeyboard();
  await waitFor(() => expect(heightsAround(field)).not.toEqual(atFirst));
  hideKeyboard();
  await waitFor(() => expect(heightsAround(field)).toEqual(atFirst));
});

test("a notice stands above the keyboard", async () => {
  await startApp();
  const { showNotice } =
    require("../../src/texts/eventTexts") as typeof import("../../src/texts/eventTexts");
  await press("Sign in");
  await findField(/email/i);
  showKeyboard();
  showNotice("genericError_withTryAgain");
  const notice = await see(/try again/i);
  const place = () => {
    let one = notice.parent;
    while (one && one.props.role !== "status") one = one.parent;
    return Object.assign({}, ...[one?.props.style].flat(9)) as { bottom: number };
  };
  await waitFor(() => expect(place().bottom).toBeGreaterThan(300));
});
