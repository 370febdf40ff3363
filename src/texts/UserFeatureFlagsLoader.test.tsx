import { act, render } from "@testing-library/react";
import { Provider } from "react-redux";
import { expect, it } from "vitest";
import { loginSuccess } from "#/account/authSection";
import { createAppStore } from "#/core/createAppStore";
import { accountSaga } from "#/organization/accountSaga";
import { setUserFeatureFlags } from "#/organization/accountSection";
import { signOut } from "#/state/signOut";
import { publishStore } from "#/state/storeHandle";
import { UserFeatureFlagsLoader } from "./UserFeatureFlagsLoader";

it("keeps the user's last flags at a start without a network, until the sign-out", async () => {
  const { store, runSaga } = createAppStore();
  runSaga(accountSaga);
  publishStore(store);
  const flags = { feature_linguistic_pipeline_lab: true };
  store.dispatch(setUserFeatureFlags(flags));
  render(
    <Provider store={store}>
      <UserFeatureFlagsLoader>{null}</UserFeatureFlagsLoader>
    </Provider>,
  );
  await act(async () => void store.dispatch(loginSuccess()));
  expect(store.getState().account.userFeatureFlags).toEqual(flags);
  act(() => void store.dispatch(signOut()));
  expect(store.getState().account.userFeatureFlags).toEqual({});
});
