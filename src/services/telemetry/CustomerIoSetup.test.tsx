/*
 * Renders the setup around a small child with a minimal store, then plays sign-ins, changes of
 * screen and push requests. The calls that reach the messaging outlet are read from the telemetry
 * record and compared in order.
 */
import { configureStore, createAction } from "@reduxjs/toolkit";
import { act, render } from "@testing-library/react";
import { Provider } from "react-redux";
import { beforeEach, expect, it } from "vitest";
import { usePushPermission } from "#/services/PushPermission";
import { CustomerIoSetup } from "#/services/telemetry/CustomerIoSetup";
import { telemetryRecord } from "#/services/telemetry/outlets";

const change = createAction<object>("change");

function start() {
  const initial = {
    account: { userInfo: null as { id: string } | null },
    settings: { userLocale: "en-US", currentRouteParams: { name: "Dashboard" } },
    entities: { languages: {} },
  };
  const store = configureStore({
    // The merge is shallow: a payload replaces a whole section, so `goTo` has to repeat the other
    // settings.
    reducer: (state = initial, action) =>
      change.match(action) ? { ...state, ...action.payload } : state,
  });
  let askForPush = async () => {};
  function Inside() {
    // Assigned again at each render, so the test calls the function that belongs to the current
    // user.
    askForPush = usePushPermission().requestPushPermission;
    return null;
  }
  render(
    <Provider store={store}>
      <CustomerIoSetup>
        <Inside />
      </CustomerIoSetup>
    </Provider>,
  );
  return {
    signIn: (id: string | null) =>
      act(async () => void store.dispatch(change({ account: { userInfo: id && { id } } }))),
    goTo: (name: string) =>
      act(
        async () =>
          void store.dispatch(
            change({ settings: { ...initial.settings, currentRouteParams: { name } } }),
          ),
      ),
    askForPush: () => act(() => askForPush()),
  };
}

/**
 * Reading also empties the record, so each expectation sees only the calls since the previous one.
 */
const sent = () => telemetryRecord.splice(0).map(({ operation, args }) => [operation, args[0]]);

beforeEach(() => void telemetryRecord.splice(0));

it("follows the signed-in user", async () => {
  const app = start();
  // Without a user neither the screen nor the push request is sent on.
  await app.goTo("Login");
  await app.askForPush();
  expect(sent()).toEqual([]);

  // The blanks around the id are trimmed before it is sent. The screen opened before the sign-in
  // is reported once the user is identified.
  await app.signIn(" anna ");
  await app.goTo("Search");
  // The second request is ignored, as this user has already been prompted.
  for (let times = 0; times < 2; times += 1) await app.askForPush();
  expect(sent()).toEqual([
    ["initialize", expect.anything()],
    ["identify", "anna"],
    ["screen", "Login"],
    ["screen", "Search"],
    ["showPromptForPushNotifications", undefined],
  ]);

  // Signing out clears the identity. The next user is identified without a second `initialize`,
  // and gets a screen report and a prompt of their own.
  await app.signIn(null);
  await app.goTo("Login");
  await app.signIn("bo");
  await app.askForPush();
  expect(sent()).toEqual([
    ["clearIdentify", undefined],
    ["identify", "bo"],
    ["screen", "Login"],
    ["showPromptForPushNotifications", undefined],
  ]);
});
