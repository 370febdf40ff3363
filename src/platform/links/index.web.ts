import { checkedLink, checkedPage } from "./schemes";
import type { Links } from "./types";

function follow(url: string): void {
  const link = document.createElement("a");
  link.href = url;
  link.rel = "noopener noreferrer";
  // Calls and mails are handed to the system; a tab for them would stay empty.
  if (/^https?:/i.test(url)) link.target = "_blank";
  document.body.append(link);
  link.click();
  link.remove();
}

export const openLink = (async (url) => follow(checkedLink(url))) satisfies Links["openLink"];

export const openInAppBrowser = (async (url) =>
  follow(checkedPage(url))) satisfies Links["openInAppBrowser"];

/** A page can't learn whether an app is there, so callers go on with the web page. */
export const openApp: Links["openApp"] = async () => {
  throw new Error("Pages don't open apps");
};

/** Browsers keep their settings to themselves. */
export const openAppSettings: Links["openAppSettings"] = null;
