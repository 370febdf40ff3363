/*
 * Drives the dialogs through `showDialog` and a rendered `DialogHost`, so the queue and the host
 * are tested together. The queue lives outside React and outlasts a single test. So each test must
 * close what it opened, or the next one would start with a leftover dialog on screen.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { expect, it, vi } from "vitest";
import { DialogHost, showDialog } from ".";

const shownTitles = () => screen.queryAllByRole("heading").map((title) => title.textContent);

it("shows dialogs that were requested before the host was mounted, one at a time", () => {
  const chosen = vi.fn();
  showDialog({
    title: "First",
    buttons: [
      { text: "Stay", style: "cancel" },
      { text: "Leave", onPress: chosen },
      { text: "Later" },
      { text: "Never" },
    ],
  });
  // Without `buttons` it gets the single "OK" that is clicked below.
  showDialog({ title: "Second" });
  render(<DialogHost />);
  expect(shownTitles()).toEqual(["First"]);
  expect(screen.getAllByRole("button")).toHaveLength(4);

  fireEvent.click(screen.getByText("Leave"));
  expect(chosen).toHaveBeenCalledOnce();
  expect(shownTitles()).toEqual(["Second"]);
  fireEvent.click(screen.getByText("OK"));
  expect(shownTitles()).toEqual([]);
});

it("queues a dialog that a button opens behind those already waiting", () => {
  render(<DialogHost />);
  // The host is already mounted here, so `act` is needed to let it render the new queue before the
  // queries run.
  act(() => {
    showDialog({
      title: "First",
      buttons: [{ text: "Go", onPress: () => showDialog({ title: "Third" }) }],
    });
    showDialog({ title: "Second" });
  });
  fireEvent.click(screen.getByText("Go"));
  // "Go" closed "First" before its handler added "Third", so the queue is now Second, Third and
  // this "OK" belongs to "Second".
  fireEvent.click(screen.getByText("OK"));
  expect(shownTitles()).toEqual(["Third"]);
  fireEvent.click(screen.getByText("OK"));
});

it("closes by Escape only if the dialog is cancelable", () => {
  const onDismiss = vi.fn();
  render(<DialogHost />);
  act(() => {
    showDialog({ title: "Must answer" });
    showDialog({ title: "May go", cancelable: true, onDismiss });
  });
  // Browsers send `cancel` to an open dialog when Escape is pressed. It is made cancelable so that
  // the host can prevent the closing.
  const escape = () =>
    fireEvent(screen.getByRole("alertdialog"), new Event("cancel", { cancelable: true }));
  escape();
  expect(shownTitles()).toEqual(["Must answer"]);
  fireEvent.click(screen.getByText("OK"));
  escape();
  expect(shownTitles()).toEqual([]);
  expect(onDismiss).toHaveBeenCalledOnce();
});
