import type { ProviderBrowser } from "./authorization";
import { SignInError } from "./SignInError";

const CALLBACK_PAGE = "/sign-in-callback.html";
const CHANNEL = "sign-in";
const CLOSED_CHECK_MS = 400;
/** The callback page closes itself right after its message, which may still be on its way. */
const LATE_ANSWER_MS = 1000;

export function openProviderWindow(): ProviderBrowser & { close(): void } {
  const [width, height] = [480, 680];
  const left = window.screenX + Math.max(0, (window.outerWidth - width) / 2);
  const top = window.screenY + Math.max(0, (window.outerHeight - height) / 2);
  const provider = window.open(
    "about:blank",
    "_blank",
    `popup,width=${width},height=${height},left=${left},top=${top}`,
  );
  if (!provider) throw new SignInError("blocked");
  const redirectUrl = location.origin + CALLBACK_PAGE;

  return {
    redirectUrl,
    close: () => provider.close(),
    visit: async (url, state) => {
      const channel = new BroadcastChannel(CHANNEL);
      let closedAt = 0;
      let check: ReturnType<typeof setInterval> | undefined;
      try {
        return await new Promise<string>((resolve, reject) => {
          channel.onmessage = ({ data }: MessageEvent<unknown>) => {
            // Other tabs may be signing in at the same time.
            if (typeof data !== "string" || new URLSearchParams(data).get("state") !== state)
              return;
            resolve(redirectUrl + data);
          };
          check = setInterval(() => {
            if (!provider.closed) return;
            closedAt ||= Date.now();
            if (Date.now() - closedAt >= LATE_ANSWER_MS) reject(new SignInError("cancelled"));
          }, CLOSED_CHECK_MS);
          provider.location.href = url;
        });
      } finally {
        clearInterval(check);
        channel.close();
      }
    },
  };
}
