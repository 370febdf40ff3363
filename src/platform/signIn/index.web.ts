import { openProviderWindow } from "./providerWindow";
import { SignInError } from "./SignInError";
import type { SignIn } from "./types";

export { SignInError } from "./SignInError";

export const signIn = {
  authorize: async (request) => {
    // Opened before anything is waited for: browsers allow a window only in answer to a press.
    const browser = openProviderWindow();
    try {
      return await (await import("./authorization")).authorize(request, browser);
    } finally {
      browser.close();
    }
  },
  signInWithApple: async () => {
    throw new SignInError("unavailable");
  },
} satisfies SignIn;
