export type AuthorizationRequest = {
  clientId: string;
  scopes: string[];
  /** The provider's redirect address on phones. Browsers always use the app's own page. */
  redirectUrl: string;
  /** Further parameters for the provider's page, such as `prompt`. */
  parameters?: Record<string, string>;
  /**
   * Requests the ID token itself in browsers, instead of a code: some providers exchange a web app's code only for a
   * secret, which no page can keep.
   */
  givesPagesTheToken?: boolean;
} & (
  | { /** The provider's address, which serves its configuration. */ issuer: string }
  | { endpoints: { authorization: string; token: string } }
);

type AppleSignIn = {
  identityToken: string;
  /** Apple sends names at the first sign-in only. */
  firstName: string | null;
  lastName: string | null;
};

/** All reject with a `SignInError`, whose reason distinguishes a cancelled sign-in from a failed one. */
export type SignIn = {
  /**
   * Runs an OpenID Connect authorization in the system's browser and returns the ID token. On the web, call it directly
   * in a press handler, or its window is blocked. A second call brings the open window to the front and never settles.
   * Neither does the first one if the user closes the window.
   */
  authorize(request: AuthorizationRequest): Promise<{ idToken: string }>;
  signInWithApple(): Promise<AppleSignIn>;
};
