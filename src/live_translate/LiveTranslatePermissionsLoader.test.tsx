/*
 * Renders the loader with the app's store and reads the resulting permission from the state.
 * Stored roles, user and organization are set before rendering, because the loader reads them in
 * an effect as soon as it mounts.
 */
import { act, render } from "@testing-library/react";
import { Provider } from "react-redux";
import { expect, it } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { setOrganization, setUserInfo } from "#/organization/accountSection";
import { secureStorage } from "#/platform/storage";
import type { Organization, UserInfo } from "#/services/records";
import { ROLES } from "#/services/tokenStorage";
import { LiveTranslatePermissionsLoader } from "./LiveTranslatePermissionsLoader";

const place = (permissions?: string[]) => ({ id: 1, permissions }) as Organization;
const open = place(["AccessLiveTranslate"]);

// The organization's permission is enough even if the stored roles can't be parsed. Without it,
// roles that aren't a list must end as a refusal and not as an error.
it.each([
  { roles: '["AppUser"]', organization: open, allowed: true },
  { roles: '["AppUser"]', organization: place(), allowed: false },
  { roles: '["AppUser","LiveTranslator"]', organization: place([]), allowed: true },
  { roles: "not a list", organization: open, allowed: true },
  { roles: "{}", organization: place(), allowed: false },
])(
  "with the roles $roles in $organization, live translation is allowed: $allowed",
  async ({ roles, organization, allowed }) => {
    await secureStorage.setItem(ROLES, roles);
    const { store } = createAppStore();
    // The result of an earlier check must be overwritten.
    store.dispatch({ type: "liveTranslate/setIsAllowedToUseLiveTranslate", payload: !allowed });
    // The loader counts roles only while there is a user, so the case with "LiveTranslator" would
    // fail without this.
    store.dispatch(setUserInfo({ id: "u1" } as UserInfo));
    store.dispatch(setOrganization(organization));
    render(
      <Provider store={store}>
        <LiveTranslatePermissionsLoader>{null}</LiveTranslatePermissionsLoader>
      </Provider>,
    );
    // The roles arrive through promises after the effect, so the assertion has to wait. `act`
    // applies the updates that follow.
    await act(() => new Promise((resolve) => setTimeout(resolve, 10)));
    expect(store.getState().liveTranslate.isAllowedToUseLiveTranslate).toBe(allowed);
  },
);
