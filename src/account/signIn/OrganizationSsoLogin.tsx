/*
 * Lets a user sign in with a Microsoft account of their organization. The email from the route is
 * used to discover the organization's configuration, which supplies the settings for the button.
 * The button hands over an ID token, and completeSso exchanges it at the backend for a session.
 * Errors from the discovery, the button and the exchange all end up in one error box, except for
 * an unreachable backend during the exchange, which gets an alert.
 */
import { type RouteProp, useNavigation, useRoute } from "@react-navigation/native";
import { useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { ErrorBox } from "#/account/ErrorBox";
import { FormPage } from "#/account/FormPage";
import { organizationLoginSource } from "#/account/session/LoginSource";
import { OrganizationMicrosoftSsoButton } from "#/account/sso/OrganizationMicrosoftSsoButton";
import { discoverOrganizationSsoByEmail, getOidcSettings } from "#/account/sso/organizationSso";
import { useCompleteSso } from "#/account/sso/useCompleteSso";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { AppTextBoldSecondary, AppTextHeaderBold, AppTextSecondary } from "#/design/text/AppText";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { useLoaded } from "#/services/useLoaded";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { showNotice } from "#/texts/eventTexts";
import { getFailureTextKey } from "#/texts/failureTexts";
import { alertGeneral } from "#/texts/generalAlert";
import { toLogin } from "./toLogin";

/** Signing in at the identity provider of the user's organization. */
export function OrganizationSsoLogin() {
  const navigation = useNavigation<AppNavigation>();
  // The screen can be opened without parameters. Then there is no email to show, and a token that
  // arrives leads back to the login.
  const { email, allowPasswordFallback } =
    useRoute<RouteProp<RouteParams, "OrganizationSsoLogin">>().params ?? {};
  const completeSso = useCompleteSso();
  const [messageKey, setMessageKey] = useState<AppTextKey>();
  const [loading, setLoading] = useState(false);
  // Looks the organization up again instead of taking it from the route, which carries only the
  // email and the permission to use a password.
  const discovery = useLoaded(email, () => discoverOrganizationSsoByEmail(email ?? ""));
  const { value: config, isLoading: isDiscovering } = discovery;
  // The settings decide whether the button is drawn. A configuration that yields none is reported
  // in the error box as an unregistered domain.
  const settings = getOidcSettings(config);
  const title = useAppText("login_withSso");
  const required = useAppText("login_ssoRequiredDescription");
  const trouble = useAppText("login_havingTroubleLoggingIn");
  const withPassword = useAppText("login_continueWithPassword");
  // The name is empty until the configuration is there, which doesn't show because the button
  // needs the configuration, too.
  const buttonText = fillPlaceholders(useAppText("login_continueWithSso"), {
    organization_name: config?.organizationName?.trim() ?? "",
  });

  // Runs when the identity provider has issued a token. The user isn't signed in until the backend
  // has accepted it.
  const handleTokenResponse = async (idToken: string) => {
    setMessageKey(undefined);
    // The backend needs the email along with the token, so without one the user starts over.
    if (!email) {
      showNotice("genericError_withTryAgain");
      toLogin(navigation);
      return;
    }
    // Covers only the exchange with the backend, not the time spent at the identity provider.
    setLoading(true);
    const outcome = await completeSso({
      address: ApiEndpoints.authenticateOrganizationSso(),
      data: { email, token: idToken },
      source: organizationLoginSource(config?.providerKey),
    });
    // Reset before the alert is awaited, so the button doesn't stay busy behind it.
    setLoading(false);
    // An alert replaces the error box for a backend that can't be reached. In the other case an
    // outcome without a key leaves the box empty.
    if (outcome.why === "unreachable") await alertGeneral();
    else setMessageKey(outcome.errorMessageKey);
  };

  // The password link needs both the organization's consent and allowPasswordFallback, so a device
  // that forces SSO never shows it. In the error box a message from signing in comes before a
  // failed discovery, and the unregistered domain is reported only when discovery has ended
  // without usable settings.
  return (
    <FormPage>
      <View style={styles.column}>
        <AppTextHeaderBold
          role="heading"
          numberOfLines={0}
          adjustsFontSizeToFit={false}
          style={styles.centred}
        >
          {title}
        </AppTextHeaderBold>
        {email && (
          <AppTextSecondary fontSizeMultiplier={1.2} style={styles.centred}>
            {email}
          </AppTextSecondary>
        )}
        {isDiscovering && <ActivityIndicator size="large" />}
        {settings && (
          <OrganizationMicrosoftSsoButton
            {...settings}
            buttonText={buttonText}
            loading={loading}
            onTokenResponse={handleTokenResponse}
            onAuthError={() => setMessageKey("genericError_withTryAgain")}
          />
        )}
        {settings && config?.isForced && (
          <AppTextSecondary style={[styles.centred, styles.pale]}>{required}</AppTextSecondary>
        )}
        {config && !config.isForced && allowPasswordFallback && email && (
          <View style={styles.fallback}>
            <AppTextSecondary style={[styles.centred, styles.pale]}>{trouble}</AppTextSecondary>
            <Pressable
              role="link"
              aria-label={withPassword}
              style={styles.link}
              onPress={() => navigation.navigate(Routes.PasswordLogin, { email })}
            >
              <AppTextBoldSecondary style={styles.centred}>{withPassword}</AppTextBoldSecondary>
            </Pressable>
          </View>
        )}
        <ErrorBox
          messageKey={
            messageKey ??
            (discovery.failure && getFailureTextKey(discovery.failure)) ??
            (isDiscovering || settings ? undefined : "login_organizationSsoDomainNotRegistered")
          }
        />
      </View>
    </FormPage>
  );
}

/**
 * The link gets a minimum height because its text alone would be a small target to press.
 */
const styles = StyleSheet.create({
  column: { alignItems: "center", gap: 20 },
  centred: { textAlign: "center" },
  pale: { color: theme.text.pale },
  fallback: { alignItems: "center" },
  link: { minHeight: MIN_PRESSABLE_SIZE, justifyContent: "center", paddingHorizontal: 16 },
});
