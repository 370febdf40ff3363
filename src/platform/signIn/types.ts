export type AuthorizationRequest = {
  clientId: string;
  scopes: string[];
  /** Where the provider sends the user back to on phones. In a browser it is always the app's own page. */
  redirectUrl: string;
  /** Further values for the provider's page, such as `prompt`. */
  parameters?: Record<string, string>;
  /**
   * In a browser the ID token itself is asked for, in place of a code: some providers trade a web app's code only for
   * a secret, which no page can keep.
   */
  givesPagesTheToken?: boolean;
} & (
  | { /** The provider's address, under which it tells its endpoints. */ issuer: string }
  | { endpoints: { authorization: string; token: string } }
);

type AppleSignIn = {
  identityToken: string;
  /** Apple tells names at the first sign-in only. */
  firstName: string | null;
  lastName: string | null;
};

/** All reject with a `SignInError`, whose reason tells a cancelled sign-in from a failed one. */
export type SignIn = {
  /**
   * Runs an OpenID Connect authorization in the system's browser and gives the ID token. In a browser, call it
   * directly in a press handler, or its window is blocked. A second call brings the open window to the front and
   * never settles. Neither does the first one if the user closes the window.
   */
  authorize(request: AuthorizationRequest): Promise<{ idToken: string }>;
  signInWithApple(): Promise<AppleSignIn>;
};
