import { radio } from "../machine/http";
import { emitToApp, reactModule } from "../machine/modules";
import { isIos, kept } from "../machine/phone";

/** Whether the network lets Android reach the address that it checks the connection with. */
export const network = kept("network", () => ({ isOpen: true }));

/** Android itself reports whether the internet is reachable. On iOS the package requests an address. */
const state = () =>
  radio.isOn
    ? {
        type: "wifi",
        isConnected: true,
        ...(!isIos && { isInternetReachable: network.isOpen, isWifiEnabled: true }),
        details: { isConnectionExpensive: false, ssid: null, bssid: null },
      }
    : {
        type: "none",
        isConnected: false,
        ...(!isIos && { isInternetReachable: false }),
        details: null,
      };

export function setRadio(isOn: boolean): void {
  radio.isOn = isOn;
  emitToApp("netInfo.networkStatusDidChange", state());
}

reactModule("RNCNetInfo", () => ({
  addListener: () => {},
  removeListeners: () => {},
  configure: () => {},
  getCurrentState: async () => state(),
}));
