import { expect, test } from "@jest/globals";
import type { ViewStyle } from "react-native";
import type { ReactTestInstance } from "react-test-renderer";
import { findField, press, see, startApp, waitFor } from "../app";
import { isIos } from "../machine/phone";
import { askedLanguages, hideKeyboard, showKeyboard } from "../native/keyboard";
import { signIn } from "../signIn";

/** The styles of all elements around this one, from the inside out. */
function stylesAround(element: ReactTestInstance): ViewStyle[] {
  const styles: ViewStyle[] = [];
  for (let frame = element.parent; frame; frame = frame.parent)
    if (typeof frame.type === "string")
      styles.push(Object.assign({}, ...[frame.props.style].flat(9)));
  return styles;
}

/** The styles that decide their height. */
const heightsAround = (field: ReactTestInstance) =>
  stylesAround(field).map(({ flex, height, paddingBottom = 0 }) => ({
    flex,
    height,
    paddingBottom,
  }));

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

test("a notice appears above the keyboard", async () => {
  await startApp();
  const { showNotice } =
    require("../../src/texts/eventTexts") as typeof import("../../src/texts/eventTexts");
  await press("Sign in");
  await findField(/email/i);
  showKeyboard();
  showNotice("genericError_withTryAgain");
  const notice = await see(/try again/i);
  const lowerEdge = () => stylesAround(notice).find(({ bottom }) => bottom !== undefined)?.bottom;
  await waitFor(() => expect(lowerEdge()).toBeGreaterThan(300));
});

if (!isIos)
  test("the keyboard offers the language that the patient types in", async () => {
    await signIn();
    await press("Live translate");
    await press(/Escriba aquí/);
    await waitFor(() => expect(askedLanguages).toEqual(["es-ES"]));
  });
