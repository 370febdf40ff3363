/*
 * Signs in through a separate browser window and remembers the last one, so that a repeated press
 * finds it again. The window is opened first and the protocol code is loaded after it.
 */
import { openProviderWindow, type ProviderWindow } from "./providerWindow";
import { SignInError } from "./SignInError";
import type { SignIn } from "./types";

export { SignInError } from "./SignInError";

let last: { provider: string; browser: ProviderWindow } | undefined;

export const signIn = {
  authorize: async (request) => {
    // Two requests count as the same provider when their serialized forms are equal, including the
    // order of their keys.
    const provider = JSON.stringify(request);
    if (last && !last.browser.isClosed()) {
      if (last.provider === provider) {
        last.browser.toFront();
        return new Promise(() => {});
      }
      last.browser.close();
    }
    // Opened before the first `await`: browsers allow a new window only while they handle a press.
    const browser = openProviderWindow();
    last = { provider, browser };
    try {
      return await (await import("./authorization")).authorize(request, browser);
    } finally {
      // Also ends the window's channel, whether the sign-in succeeded or failed.
      browser.close();
    }
  },
  signInWithApple: async () => {
    throw new SignInError("unavailable");
  },
} satisfies SignIn;
