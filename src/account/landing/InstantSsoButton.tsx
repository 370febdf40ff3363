import { useNavigation } from "@react-navigation/native";
import { useState } from "react";
import { organizationLoginSource } from "#/account/session/LoginSource";
import { OrganizationMicrosoftSsoButton } from "#/account/sso/OrganizationMicrosoftSsoButton";
import { authenticateOrganizationSsoByDomain } from "#/account/sso/organizationSso";
import { useCompleteSso } from "#/account/sso/useCompleteSso";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import type { OrganizationSsoConfig } from "#/services/records";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import { showNotice } from "#/texts/eventTexts";

interface InstantSsoButtonProps {
  domain: string;
  config: OrganizationSsoConfig;
  settings: { issuer: string; clientId: string; scopes?: string };
}

/** On a device whose management names the organization, one press is all it takes. */
export function InstantSsoButton({ domain, config, settings }: InstantSsoButtonProps) {
  const navigation = useNavigation<AppNavigation>();
  const completeSso = useCompleteSso();
  const [loading, setLoading] = useState(false);
  const buttonText = fillPlaceholders(useAppText("login_continueWithSso"), {
    organization_name: config.organizationName?.trim() ?? "",
  });

  const fail = () => {
    showNotice("genericError_withTryAgain");
    navigation.navigate(Routes.Login);
  };

  const handleInstantSsoTokenResponse = async (idToken: string) => {
    setLoading(true);
    const { isError } = await completeSso(organizationLoginSource(config.providerKey), () =>
      authenticateOrganizationSsoByDomain(domain, idToken),
    ).catch(() => ({ isError: true }));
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
