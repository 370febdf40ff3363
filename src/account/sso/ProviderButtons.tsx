/*
 * Turns a press into an identity provider's token and hands that to the caller. Each button asks
 * `signIn` for a token and then awaits `handleTokenResponse` inside the same `try`, so an error
 * thrown by the caller's handler reaches the button's own `catch`. `ProviderButton` chooses the
 * text and passes the logo, the styles and the press on to `SsoButton`.
 */
import type { Icon } from "#/design/icons/Icon";
import { AppleLogo } from "#/design/icons/AppleLogo";
import { GoogleLogo } from "#/design/icons/GoogleLogo";
import { MicrosoftLogo } from "#/design/icons/MicrosoftLogo";
import type { SocialProvider } from "#/account/session/LoginSource";
import { signIn, SignInError } from "#/platform/signIn";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { alertGeneral } from "#/texts/generalAlert";
import { google, microsoft } from "./providerSettings";
import { SsoButton, type SsoButtonStyles } from "./SsoButton";

/**
 * Only the Apple button passes `name`, and either part of it may be null or missing.
 */
export type HandleTokenResponse = (
  token: string,
  provider: SocialProvider,
  name?: { firstName?: string | null; lastName?: string | null },
) => Promise<void>;

interface ProviderButtonProps extends SsoButtonStyles {
  handleTokenResponse: HandleTokenResponse;
  showContinueWithTitle?: boolean;
}

/**
 * Anything can be thrown, so the class is checked before `reason` is read.
 */
const isCancelled = (error: unknown) =>
  error instanceof SignInError && error.reason === "cancelled";

/**
 * A cancelled sign-in ends quietly here; other errors show the general alert.
 */
export function GoogleLoginButton(props: ProviderButtonProps) {
  const press = async () => {
    try {
      const { idToken } = await signIn.authorize(google);
      await props.handleTokenResponse(idToken, "google");
    } catch (error) {
      if (!isCancelled(error)) await alertGeneral();
    }
  };
  // `void` drops the promise, so a press during a running sign-in gets through and calls
  // `authorize` again.
  return (
    <ProviderButton
      {...props}
      name="Google"
      title="googleLogin"
      logo={GoogleLogo}
      press={() => void press()}
    />
  );
}

export function MicrosoftLoginButton(props: ProviderButtonProps) {
  const press = async () => {
    try {
      const { idToken } = await signIn.authorize(microsoft);
      await props.handleTokenResponse(idToken, "microsoft");
    } catch {
      await alertGeneral();
    }
  };
  return (
    <ProviderButton
      {...props}
      name="Microsoft"
      title="microsoftLogin"
      logo={MicrosoftLogo}
      press={() => void press()}
    />
  );
}

export function AppleLoginButton(props: ProviderButtonProps) {
  const press = async () => {
    try {
      // Apple gives the name only when a user first authorizes the app, so it has to travel with
      // this token.
      const { identityToken, firstName, lastName } = await signIn.signInWithApple();
      await props.handleTokenResponse(identityToken, "apple", { firstName, lastName });
    } catch (error) {
      if (!isCancelled(error)) await alertGeneral();
    }
  };
  // Here `press` returns its promise, which holds back further presses until the sign-in has
  // ended.
  return (
    <ProviderButton {...props} name="Apple" title="appleLogin" logo={AppleLogo} press={press} />
  );
}

interface ButtonOfProvider extends ProviderButtonProps {
  name: string;
  title: AppTextKey;
  logo: Icon;
  /** Gives no promise where further presses should get through, to bring the provider's window to the front. */
  press: () => unknown;
}

function ProviderButton({ name, title, logo: Logo, press, ...props }: ButtonOfProvider) {
  // `handleTokenResponse` is taken out so that only style props are spread onto `SsoButton`. With
  // `showContinueWithTitle` left out, all providers share one text with the name filled in; with
  // false, each uses its own `title`.
  const { showContinueWithTitle = true, handleTokenResponse: _, ...styles } = props;
  const text = useAppText(showContinueWithTitle ? "sso_continueWithProvider" : title);
  return (
    <SsoButton
      {...styles}
      text={fillPlaceholders(text, { provider_name: name })}
      icon={<Logo width={24} height={24} />}
      handlePress={press}
    />
  );
}
