import type { SignOutAndClearData } from "#/account/authSection";
import { network } from "#/platform/network";
import { AuthTokenHandler, getStoredTokenData } from "#/services/authTokenHandler";
import { isOnline } from "#/services/backendClient";
import { unlessOffline } from "./offlineSession";

/** Renews a stored session. Without a network it stays as it is, and `onOffline` says how to go on. */
export async function refreshTokensAtStartup(
  onRefreshed: () => Promise<void>,
  signOut: SignOutAndClearData,
  onOffline: () => Promise<void> = async () => {},
): Promise<void> {
  try {
    const { token, refreshToken } = await getStoredTokenData();
    if (!token || !refreshToken) return;
    // Known to be offline: no need to try three times.
    if (network.current().isConnected === false) return await onOffline();
    const isRefreshed = await unlessOffline(AuthTokenHandler.refreshToken().catch(() => false));
    if (isRefreshed === true) return await onRefreshed();
    if (isRefreshed === "offline" || !(await isOnline())) return await onOffline();
    signOut("verifyLoginError");
  } catch {
    // Whatever the steps had reached stands.
  }
}
