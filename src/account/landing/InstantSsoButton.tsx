/*
 * Draws a Microsoft sign-in button for one organization and exchanges the token it yields for a
 * session through useCompleteSso. The button reports either a token or an error. A failure at
 * either stage ends in the same way, with a notice and the ordinary login screen.
 */
import { useNavigation } from "@react-navigation/native";
import { useState } from "react";
import { organizationLoginSource } from "#/account/session/LoginSource";
import { OrganizationMicrosoftSsoButton } from "#/account/sso/OrganizationMicrosoftSsoButton";
import { useCompleteSso } from "#/account/sso/useCompleteSso";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { ApiEndpoints } from "#/services/apiEndpoints";
import type { OrganizationSsoConfig } from "#/services/records";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import { showNotice } from "#/texts/eventTexts";

interface InstantSsoButtonProps {
  domain: string;
  config: OrganizationSsoConfig;
  /**
   * Passed on to the Microsoft button as its own props.
   */
  settings: { issuer: string; clientId: string; scopes?: string };
}

/** Opens the organization's sign-in directly, on devices whose management names the organization. */
export function InstantSsoButton({ domain, config, settings }: InstantSsoButtonProps) {
  const navigation = useNavigation<AppNavigation>();
  const completeSso = useCompleteSso();
  const [loading, setLoading] = useState(false);
  // Without an organization name the placeholder is filled with an empty text.
  const buttonText = fillPlaceholders(useAppText("login_continueWithSso"), {
    organization_name: config.organizationName?.trim() ?? "",
  });

  // Going to the login screen gives the user another way in when the direct one fails.
  const fail = () => {
    showNotice("genericError_withTryAgain");
    navigation.navigate(Routes.Login);
  };

  // The domain goes along with the token to the backend. Success needs nothing further here, so
  // only an error is handled.
  const handleInstantSsoTokenResponse = async (idToken: string) => {
    setLoading(true);
    const { isError } = await completeSso({
      address: ApiEndpoints.authenticateOrganizationSso(),
      data: { domain, token: idToken },
      source: organizationLoginSource(config.providerKey),
    });
    setLoading(false);
    if (isError) fail();
  };

  return (
    <OrganizationMicrosoftSsoButton
      {...settings}
      buttonText={buttonText}
      loading={loading}
      onTokenResponse={handleInstantSsoTokenResponse}
      onAuthError={fail}
    />
  );
}
