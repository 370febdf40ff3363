import { openApp, openLink } from "#/platform/links";
import type { Links } from "#/platform/links/types";
import { target } from "#/platform/target";

// The browser's variant takes nothing, since it opens no apps.
const openOtherApp: Links["openApp"] = openApp;

/** The number as it is written, without codes such as `*21*…#`, which a phone would carry out. */
export function getPhoneAddress(phoneNumber: string, system = target): string {
  const number = phoneNumber.replace(/[*#][\d*#]*#/g, "");
  return system === "ios" ? `telprompt:${number.replace(/\s/g, "")}` : `tel:${number}`;
}

/** Hands a number to the telephone app. Where there is none, nothing happens. */
export function openNumberInPhoneApp(phoneNumber: string): void {
  const address = getPhoneAddress(phoneNumber);
  const opening = target === "ios" ? openOtherApp(address, "telprompt") : openLink(address);
  opening.catch(() => {});
}
