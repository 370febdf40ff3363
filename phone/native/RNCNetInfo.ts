import { radio } from "../machine/http";
import { emitToApp, reactModule } from "../machine/modules";
import { isIos, kept } from "../machine/phone";

/** Whether the network lets Android reach its maker. */
export const network = kept("network", () => ({ isOpen: true }));

/** Android says itself whether the internet is there; on iPhones the package asks an address for it. */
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
