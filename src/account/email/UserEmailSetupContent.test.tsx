/*
 * Runs the whole address setup against a faked backend, for a user without a recorded address. The
 * tests cover refusals followed by a success, a managed device that stays signed in, and a change
 * whose answer was lost. Answers that differ from call to call come from arrays that are used up
 * in order, so the order of presses in a test matters.
 */
import { act, fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { drawWithBackend, ulf } from "#/testing/drawWithBackend";
import { createAppStore } from "#/core/createAppStore";
import { setLoginSourceState } from "#/organization/accountSection";
import { UserEmailSetupContent } from "./UserEmailSetupContent";

afterEach(() => {
  vi.unstubAllGlobals();
});

/**
 * Without an address the view starts at the address step, and a right code leads to a change
 * instead of a confirmation.
 */
const walter = { ...ulf, id: "u14", username: "walter", email: undefined };
const MAIL = "POST account/verification-code";
const field = () => screen.getByRole<HTMLInputElement>("textbox", { name: "Email" });
const typeAddress = (text: string) => fireEvent.change(field(), { target: { value: text } });
/** An answer can be read a moment before the button takes the next press. */
const proceed = async () =>
  fireEvent.click(await screen.findByRole("button", { name: "Continue", busy: false }));
/**
 * The whole code goes into the first of the six fields in one change.
 */
const typeCode = async () =>
  fireEvent.change(await screen.findByLabelText("Verify your email, 1/6"), {
    target: { value: "123456" },
  });

/**
 * The given answers are spread last, so a test can replace the defaults, under which every address
 * is free and every code is right.
 */
function draw(answers: Parameters<typeof drawWithBackend>[3], onCompleted?: () => void) {
  const { store } = createAppStore();
  const { sent } = drawWithBackend(
    store,
    <UserEmailSetupContent userInfo={walter} onCompleted={onCompleted} />,
    walter,
    {
      "GET user/is-username-available": () => ({ body: true }),
      "POST account/verification-code/verify": () => ({ body: { success: true } }),
      ...answers,
    },
  );
  return { store, sent };
}

it("accepts a new address if no other account uses it and its code is correct", async () => {
  // The first check finds the address taken, the second finds it free, and any later one falls
  // back to free.
  const free = [false, true];
  const refusals = ["EmailAlreadyLinked", "ExpiredVerificationCode"];
  const { sent, store } = draw({
    "GET user/is-username-available": () => ({ body: free.shift() ?? true }),
    "PUT user/email": () => {
      // The first two changes are refused. The third finds the list empty and succeeds with 204.
      const errorFeedbackKey = refusals.shift();
      return errorFeedbackKey ? { status: 409, body: { errorFeedbackKey } } : { status: 204 };
    },
  });
  // The field is still empty, so this press must send nothing. The first recorded query below is
  // indeed the one for the typed address.
  await proceed();
  typeAddress(" Walter@Mail.example ");
  await proceed();
  expect(await screen.findByText(/^Another account already uses/)).toBeTruthy();
  expect(sent(MAIL)).toHaveLength(0);

  await proceed();
  await typeCode();
  // Another account took the address meanwhile, so the form returns to it.
  expect(await screen.findByText(/^Another account already uses/)).toBeTruthy();
  // The field keeps the capitals, while the query has the address in lower case.
  expect(field().value).toBe("Walter@Mail.example");
  expect(sent("GET user/is-username-available")[0]?.query).toBe("?username=walter%40mail.example");

  await proceed();
  await typeCode();
  expect(await screen.findByText(/^This code has expired/)).toBeTruthy();
  expect(store.getState().auth.isSignedIn).toBe(true);
  // Sends the change once more from the code step, this time without a refusal.
  await proceed();
  // On a device that isn't managed, a changed address ends the session.
  await waitFor(() => expect(store.getState().auth).toEqual({ isSignedIn: false }));
  expect(Object.values(store.getState().snackbar)).toMatchObject([
    { message: expect.stringMatching(/^Your email address has been changed/) },
  ]);
  expect(sent("PUT user/email").at(-1)?.body).toEqual({
    email: "walter@mail.example",
    code: "123456",
  });
  expect(sent(MAIL)[0]?.body).toEqual({ email: "walter@mail.example", type: "UpdateEmail" });
});

it("keeps a managed device signed in, with the new address", async () => {
  const onCompleted = vi.fn();
  const changed = { ...walter, email: "walter@mail.example" };
  const { store } = draw({ "GET User/info": () => ({ body: changed }) }, onCompleted);
  act(() => {
    // This makes the follow-up reload the user's record and call onCompleted instead of signing
    // out.
    store.dispatch(setLoginSourceState({ isMdmLogin: true, isOrganizationSsoLogin: false }));
  });
  typeAddress(changed.email);
  await proceed();
  await typeCode();
  await waitFor(() => expect(onCompleted).toHaveBeenCalledOnce());
  expect(store.getState().auth.isSignedIn).toBe(true);
  expect(store.getState().account.userInfo?.email).toBe(changed.email);
});

it("notices that the address was changed although the response got lost", async () => {
  // What the two reloads find: first the record without an address, then the one with the new
  // address.
  const records = [walter, { ...walter, email: "walter@mail.example" }];
  // The first change gets no answer at all. The second is refused, as the code was already used up
  // by the first.
  const answers = [
    () => Promise.reject(new TypeError("no connection")),
    () => ({ status: 409, body: { errorFeedbackKey: "InvalidVerificationCode" } }),
  ];
  const { store, sent } = draw({
    "PUT user/email": () => answers.shift()?.() ?? {},
    "GET User/info": () => ({ body: records.shift() }),
  });
  typeAddress("walter@mail.example");
  await proceed();
  await typeCode();
  // The first reload doesn't show the new address yet, so the change counts as failed and the
  // session stays.
  expect(await screen.findByText(/^Something went wrong/)).toBeTruthy();
  expect(store.getState().auth.isSignedIn).toBe(true);
  // The refusal alone would be an error, but this code's answer was lost before, so the record is
  // read again and shows that the change worked.
  await proceed();
  await waitFor(() => expect(store.getState().auth).toEqual({ isSignedIn: false }));
  // A code with a lost answer counts as spent, so the second press doesn't have it verified again.
  expect(sent("POST account/verification-code/verify")).toHaveLength(1);
});
