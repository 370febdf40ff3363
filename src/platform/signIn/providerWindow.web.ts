import type { ProviderBrowser } from "./authorization";
import { SignInError } from "./SignInError";

const CALLBACK_PAGE = "/sign-in-callback.html";
const CHANNEL = "sign-in";

export interface ProviderWindow extends ProviderBrowser {
  /** Also true if the provider's page has cut the connection to its opener. */
  isClosed(): boolean;
  toFront(): void;
  /** Stops listening and closes the window. Browsers leave it open while it shows a page of the provider's. */
  close(): void;
}

export function openProviderWindow(): ProviderWindow {
  const [width, height] = [480, 680];
  const left = window.screenX + Math.max(0, (window.outerWidth - width) / 2);
  const top = window.screenY + Math.max(0, (window.outerHeight - height) / 2);
  const provider = window.open(
    "about:blank",
    "_blank",
    `popup,width=${width},height=${height},left=${left},top=${top}`,
  );
  if (!provider) throw new SignInError("blocked");
  // The provider's page must not control this one.
  provider.opener = null;
  const redirectUrl = location.origin + CALLBACK_PAGE;

  const channel = new BroadcastChannel(CHANNEL);

  return {
    redirectUrl,
    isPage: true,
    isClosed: () => provider.closed,
    toFront: () => provider.focus(),
    close: () => {
      channel.close();
      provider.close();
    },
    // Doesn't reject when the window is closed, since a page that has cut the connection looks the same.
    visit: (url, state) =>
      new Promise((resolve) => {
        channel.onmessage = ({ data }: MessageEvent<unknown>) => {
          // Other tabs may be signing in at the same time.
          if (typeof data === "string" && new URLSearchParams(data).get("state") === state)
            resolve(redirectUrl + data);
        };
        provider.location.href = url;
      }),
  };
}
