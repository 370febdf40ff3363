import { openApp, openLink } from "#/platform/links";
import { isWebBuild, target } from "#/platform/target";
import { appVersion, DeviceInfo } from "#/services/deviceInfo";
import { EnvironmentConfig } from "#/services/environment";

const doNothing = () => {};

/** What the makers need to know of the device, below the lines for the message. */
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

/** The product's website, in the given language where it has it. */
export const openLMRWebsite = (locale: string) =>
  void openLink(EnvironmentConfig.WEBSITE_URL + (websitePaths[locale] ?? "")).catch(doNothing);

/** The page in its own app where that is installed, else in the browser. */
async function openAppOrPage(app: { scheme: string; path: string; id: string }, page: string) {
  if (!isWebBuild && app.id) {
    try {
      await openApp(`${app.scheme}://${app.path}${encodeURIComponent(app.id)}`, app.scheme);
      return;
    } catch {
      // Not installed: the page serves.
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
