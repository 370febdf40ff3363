import { render } from "@testing-library/react";
import type { ReactElement } from "react";
import { Provider } from "react-redux";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { publishStore } from "#/state/storeHandle";
import type { AppStore } from "#/state/RootState";
import { setUserInfo } from "#/organization/accountSection";
import type { UserInfo } from "#/services/records";
import { scriptFetch } from "#/testing/scriptedFetch";

export const ulf: UserInfo = {
  id: "u15",
  username: "ulf",
  email: "ulf@mail.example",
  isClinicAccount: false,
  isEmailConfirmed: false,
  hasPassword: true,
  hasPendingInvite: false,
  isAccountSetupCompleted: true,
  isConsentingToEmailMarketing: true,
};

const insets = { top: 0, right: 0, bottom: 0, left: 0 };
type Answer = { status?: number; body?: unknown } | Promise<{ status?: number; body?: unknown }>;

/** For tests: draws a view for a signed-in user. Requests are answered by "METHOD path", else with 204. */
export function drawWithBackend(
  store: AppStore,
  view: ReactElement,
  user: UserInfo,
  answers: Record<string, () => Answer>,
) {
  publishStore(store);
  store.dispatch(setUserInfo(user));
  store.dispatch({ type: "auth/loginSuccess" });
  const name = (method: string, path: string) => `${method} ${path.replace("/api/", "")}`;
  const backend = scriptFetch(
    ({ method, path }) => answers[name(method, path)]?.() ?? { status: 204 },
  );
  const drawn = render(
    <SafeAreaProvider initialMetrics={{ frame: { x: 0, y: 0, width: 390, height: 844 }, insets }}>
      <Provider store={store}>{view}</Provider>
    </SafeAreaProvider>,
  );
  const sent = (request: string) =>
    backend.sent.filter(({ method, path }) => name(method, path) === request);
  return { ...drawn, sent };
}
