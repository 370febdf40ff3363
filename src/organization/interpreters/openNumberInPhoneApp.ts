import { openApp, openLink } from "#/platform/links";
import type { Links } from "#/platform/links/types";
import { target } from "#/platform/target";

// The browser's variant has no parameters, since it opens no apps.
const openOtherApp: Links["openApp"] = openApp;

/** The number as it is written, without codes such as `*21*…#`, which a phone would execute. */
export function getPhoneAddress(phoneNumber: string, system = target): string {
  const number = phoneNumber.replace(/[*#][\d*#]*#/g, "");
  return system === "ios" ? `telprompt:${number.replace(/\s/g, "")}` : `tel:${number}`;
}

/** Opens a number in the phone app. Does nothing on devices without one. */
export function openNumberInPhoneApp(phoneNumber: string): void {
  const address = getPhoneAddress(phoneNumber);
  const opening = target === "ios" ? openOtherApp(address, "telprompt") : openLink(address);
  opening.catch(() => {});
}
