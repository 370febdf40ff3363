import { isWebBuild } from "#/platform/target";

/** "//name/path" is the address of another server, which the browser refuses to show for this one. */
export const withOneSlash = (address: string) => address.replace(/^\/{2,}/, "/");

/** The address that the app was opened with, until the main app has shown its screen. */
let wanted = isWebBuild && location ? withOneSlash(location.pathname + location.search) : undefined;

export const getWantedAddress = () => wanted;

export function forgetWantedAddress() {
  wanted = undefined;
}
