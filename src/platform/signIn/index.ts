/*
 * Signs in on phones, through a browser session for OpenID Connect providers and through Apple's
 * own dialog. authorize leaves the protocol to the shared function and supplies only the step that
 * shows the page, while isUnderWay keeps a second session from starting.
 */
import * as Apple from "expo-apple-authentication";
import { openAuthSessionAsync } from "expo-web-browser";
import { authorize } from "./authorization";
import { SignInError } from "./SignInError";
import type { SignIn } from "./types";

export { SignInError } from "./SignInError";

let isUnderWay = false;

export const signIn = {
  authorize: async (request) => {
    // A repeated press gets a promise that stays pending, so it shows no error while the first
    // session goes on.
    if (isUnderWay) return new Promise(() => {});
    isUnderWay = true;
    try {
      return await authorize(request, {
        redirectUrl: request.redirectUrl,
        visit: async (url) => {
          const result = await openAuthSessionAsync(url, request.redirectUrl);
          if (result.type === "success") return result.url;
          throw new SignInError("cancelled");
        },
      });
    } finally {
      isUnderWay = false;
    }
  },
  signInWithApple: async () => {
    if (!(await Apple.isAvailableAsync())) throw new SignInError("unavailable");
    const { FULL_NAME, EMAIL } = Apple.AppleAuthenticationScope;
    const { identityToken, fullName } = await Apple.signInAsync({
      requestedScopes: [FULL_NAME, EMAIL],
    }).catch((error) => {
      // Closing Apple's dialog arrives as an error too; its code tells it from a real failure.
      throw new SignInError(error?.code === "ERR_REQUEST_CANCELED" ? "cancelled" : "failed", error);
    });
    if (!identityToken) throw new SignInError("failed");
    // Missing and empty names both become null.
    return {
      identityToken,
      firstName: fullName?.givenName || null,
      lastName: fullName?.familyName || null,
    };
  },
} satisfies SignIn;
