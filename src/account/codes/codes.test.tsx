import { act, fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { changeCell, readCode } from "./codeCells";
import { CodeVerificationHoc } from "./CodeVerificationHoc";
import { drawWithBackend, ulf } from "#/testing/drawWithBackend";

const row = (digits: string) => [...digits].map((digit) => digit.trim());

it.each([
  ["a digit moves on", "      ", 0, "4", "4     ", 1],
  ["a digit takes the place of the old one", "123456", 1, "2", "123456", 2],
  ["a whole code fills the row", "      ", 0, "123456", "123456", 5],
  ["pasted digits fill it from there on", "98    ", 3, "123 456 ", "98 123", 5],
  ["the last cell keeps the focus", "12345 ", 5, "6", "123456", undefined],
  ["an emptied cell keeps the focus", "123456", 2, "", "12 456", undefined],
])("%s", (_, before, index, text, after, focus) =>
  expect(changeCell(row(before), index, text)).toEqual({ cells: row(after), focus }),
);

it.each(["a", " ", "-", "12a456"])("refuses %j in a cell", (text) =>
  expect(changeCell(row("1     "), 0, text)).toBeUndefined(),
);

it("gives a code only if all cells are filled", () => {
  expect(readCode(row("12345 "))).toBe("");
  expect(readCode(row("012345"))).toBe("012345");
});

beforeEach(() => void vi.useFakeTimers({ shouldAdvanceTime: true }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const VERIFY = "POST account/verification-code/verify";
const RESEND = "POST account/verification-code/resend";
const cell = (place: number) => screen.getByLabelText(`Verify your email, ${place}/6`);
const type = (place: number, text: string) =>
  fireEvent.change(cell(place), { target: { value: text } });
const getButton = (name: string) => screen.getByRole<HTMLButtonElement>("button", { name });
const press = async (name: string) => {
  await waitFor(() => expect(getButton(name).disabled).toBe(false));
  // Buttons take over what a drawing changed a moment after it.
  await act(async () => {});
  fireEvent.click(getButton(name));
};

it("checks one code at a time, and none while the next step runs", async () => {
  let finish = () => {};
  const follow = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
  const { sent } = drawWithBackend(
    createAppStore().store,
    <CodeVerificationHoc verificationType="ConfirmEmail" onVerificationSuccess={follow} />,
    ulf,
    { [VERIFY]: () => ({ body: { success: true } }) },
  );
  type(1, "123456");
  fireEvent.keyDown(cell(6), { key: "Enter" });
  await waitFor(() => expect(follow).toHaveBeenCalledWith("123456", ulf.email));
  fireEvent.keyDown(cell(6), { key: "Enter" });
  fireEvent.click(getButton("Continue"));

  finish();
  await press("Continue");
  await waitFor(() => expect(follow).toHaveBeenCalledTimes(2));
  const request = { email: ulf.email, code: "123456", type: "ConfirmEmail" };
  expect(sent(VERIFY).map(({ body }) => body)).toEqual([request, request]);
});

it("ignores a response after the user has left the screen", async () => {
  const follow = vi.fn();
  let answer = (_answer: object) => {};
  const { unmount, sent } = drawWithBackend(
    createAppStore().store,
    <CodeVerificationHoc verificationType="DeleteAccount" onVerificationSuccess={follow} />,
    ulf,
    { [VERIFY]: () => new Promise((resolve) => (answer = resolve)) },
  );
  type(1, "123456");
  await waitFor(() => expect(sent(VERIFY)).toHaveLength(1));
  unmount();
  answer({ body: { success: true } });
  await vi.advanceTimersByTimeAsync(100);
  expect(follow).not.toHaveBeenCalled();
});

it("explains why a code is refused, and mails a new one after the countdown", async () => {
  const resent = [{ status: 500 }, { status: 204 }];
  const { sent } = drawWithBackend(
    createAppStore().store,
    <CodeVerificationHoc verificationType="ResetPassword" onVerificationSuccess={vi.fn()} />,
    ulf,
    {
      [VERIFY]: () => ({ body: { success: false, errorFeedbackKey: "ExpiredVerificationCode" } }),
      [RESEND]: () => resent.shift()!,
    },
  );
  type(1, "123456");
  await screen.findByText(/^This code has expired/);
  // Correcting a digit doesn't send the code by itself a second time.
  type(3, "");
  type(3, "9");

  fireEvent.click(screen.getByRole("button", { name: /^Send again \(\d+s\)$/ }));
  // A phone stops timers while the user reads the mail.
  vi.setSystemTime(Date.now() + 29_000);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  await press("Send again");
  fireEvent.click(getButton("Send again"));
  await screen.findByText(/^That didn’t work/);
  await press("Send again");
  await screen.findByRole("button", { name: /^Send again \((30|29)s\)$/ });
  const request = { email: ulf.email, type: "ResetPassword" };
  expect(sent(RESEND).map(({ body }) => body)).toEqual([request, request]);
  expect(sent(VERIFY)).toHaveLength(1);
});
