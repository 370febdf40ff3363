import { openApp, openLink } from "#/platform/links";
import { isWebBuild, target } from "#/platform/target";
import { appVersion, DeviceInfo } from "#/services/deviceInfo";
import { EnvironmentConfig } from "#/services/environment";

const doNothing = () => {};

/** Adds the device's details below the lines for the message. */
function mailBody(): string {
  const facts = isWebBuild
    ? [`Lumaro v${appVersion}`, "Web app"]
    : [
        "* Information added by Lumaro to be able to provide better assistance *",
        `LMR version ${appVersion}`,
        DeviceInfo.model(),
        `${DeviceInfo.system()} ${DeviceInfo.systemVersion()}`,
      ];
  return ["", "", ...facts].join("\n");
}

export function composeMailToLMR(): void {
  const body = encodeURIComponent(mailBody());
  openLink(`mailto:${EnvironmentConfig.CONTACT_EMAIL}?body=${body}`).catch(doNothing);
}

const websitePaths: Partial<Record<string, string>> = {
  "sv-SE": "/sv/",
  "de-DE": "/de/",
  "pt-BR": "/pt-br/",
};

/** Opens the product's website, in the given language if it exists in it. */
export const openLMRWebsite = (locale: string) =>
  void openLink(EnvironmentConfig.WEBSITE_URL + (websitePaths[locale] ?? "")).catch(doNothing);

/** Opens the page in its own app if that is installed, else in the browser. */
async function openAppOrPage(app: { scheme: string; path: string; id: string }, page: string) {
  if (!isWebBuild && app.id) {
    try {
      await openApp(`${app.scheme}://${app.path}${encodeURIComponent(app.id)}`, app.scheme);
      return;
    } catch {
      // The app isn't installed, so the page opens in the browser.
    }
  }
  await openLink(page).catch(doNothing);
}

export const openLMRFacebook = () =>
  openAppOrPage(
    {
      scheme: "fb",
      path: target === "android" ? "page/" : "profile/",
      id: EnvironmentConfig.FACEBOOK_PAGE_ID,
    },
    EnvironmentConfig.FACEBOOK_URL,
  );

export const openLMRInstagram = () =>
  openAppOrPage(
    { scheme: "instagram", path: "user?username=", id: EnvironmentConfig.INSTAGRAM_USER },
    EnvironmentConfig.INSTAGRAM_URL,
  );

export const openLMRTwitter = () => void openLink(EnvironmentConfig.TWITTER_URL).catch(doNothing);
export const openLMRLinkedIn = () => void openLink(EnvironmentConfig.LINKEDIN_URL).catch(doNothing);
