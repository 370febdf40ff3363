import { isWebBuild } from "#/platform/target";

/** The address that the app was opened with, until the main application has shown it. */
let wanted = isWebBuild ? location.pathname + location.search : undefined;

export const getWantedAddress = () => wanted;

export function forgetWantedAddress() {
  wanted = undefined;
}
