import { isWebBuild } from "#/platform/target";

/** "//name/path" would name another server, and the browser refuses to show it as an address of this one. */
export const withOneSlash = (address: string) => address.replace(/^\/{2,}/, "/");

/** The address that the app was opened with, until the main application has shown it. */
let wanted = isWebBuild && location ? withOneSlash(location.pathname + location.search) : undefined;

export const getWantedAddress = () => wanted;

export function forgetWantedAddress() {
  wanted = undefined;
}
