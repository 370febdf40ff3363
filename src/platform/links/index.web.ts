import { checkedLink, checkedPage } from "./schemes";
import type { Links } from "./types";

function follow(url: string): void {
  const link = document.createElement("a");
  link.href = url;
  link.rel = "noopener noreferrer";
  // Calls and mails are passed to the system; a new tab for them would stay empty.
  if (/^https?:/i.test(url)) link.target = "_blank";
  document.body.append(link);
  link.click();
  link.remove();
}

export const openLink = (async (url) => follow(checkedLink(url))) satisfies Links["openLink"];

export const openInAppBrowser = (async (url) =>
  follow(checkedPage(url))) satisfies Links["openInAppBrowser"];

/** Pages can't detect whether an app is installed, so callers open the web page instead. */
export const openApp: Links["openApp"] = async () => {
  throw new Error("Pages don't open apps");
};

/** Pages can't open the browser's settings. */
export const openAppSettings: Links["openAppSettings"] = null;
