/*
 * Checks that an urgent message arriving while the microphone is open stays silent, becomes an
 * alert once listening ends, and keeps the same element through a later recording.
 */
import { act, render, screen } from "@testing-library/react";
import { Text } from "react-native";
import { expect, it } from "vitest";
import { audioMode } from "#/platform/audioMode";
import { Announced } from "./Announced";

const draw = (text?: string) => (
  <Announced text={text} isUrgent>
    <Text>{text}</Text>
  </Announced>
);

it("reads out a failure only after the microphone has closed", () => {
  const view = render(draw());
  let stopListening = () => {};
  act(() => {
    stopListening = audioMode.listen();
  });
  view.rerender(draw("No connection"));
  expect(screen.getByText("No connection").parentElement?.getAttribute("aria-live")).toBe("off");
  expect(screen.queryByRole("alert")).toBeNull();
  act(() => stopListening());
  expect(screen.getByRole("alert").textContent).toBe("No connection");

  // What was read before isn't read again after the next recording.
  const alert = screen.getByRole("alert");
  // The text has already been released here, so this recording doesn't hold it back. A remounted
  // alert would be read out again.
  act(() => {
    stopListening = audioMode.listen();
  });
  act(() => stopListening());
  expect(screen.getByRole("alert")).toBe(alert);
});
