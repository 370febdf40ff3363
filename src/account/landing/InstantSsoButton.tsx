import { useNavigation } from "@react-navigation/native";
import { useState } from "react";
import { organizationLoginSource } from "#/account/session/LoginSource";
import { OrganizationMicrosoftSsoButton } from "#/account/sso/OrganizationMicrosoftSsoButton";
import { authenticateOrganizationSsoByDomain } from "#/account/sso/organizationSso";
import { useCompleteSso } from "#/account/sso/useCompleteSso";
import { addSnackbarMessage } from "#/state/snackbarSection";
import { useAppDispatch } from "#/state/storeAccess";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import type { OrganizationSsoConfig } from "#/services/records";
import { fillPlaceholders, useAppText } from "#/texts/appText";

interface InstantSsoButtonProps {
  domain: string;
  config: OrganizationSsoConfig;
  settings: { issuer: string; clientId: string; scopes?: string };
}

/** On a device whose management names the organization, one press is all it takes. */
export function InstantSsoButton({ domain, config, settings }: InstantSsoButtonProps) {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const completeSso = useCompleteSso();
  const [loading, setLoading] = useState(false);
  const message = useAppText("genericError_withTryAgain");
  const buttonText = fillPlaceholders(useAppText("login_continueWithSso"), {
    organization_name: config.organizationName?.trim() ?? "",
  });

  const fail = () => {
    dispatch(addSnackbarMessage({ message }));
    navigation.navigate(Routes.Login);
  };

  const handleInstantSsoTokenResponse = async (idToken: string) => {
    setLoading(true);
    try {
      const { isError } = await completeSso(organizationLoginSource(config.providerKey), () =>
        authenticateOrganizationSsoByDomain(domain, idToken),
      );
      if (isError) fail();
    } catch {
      fail();
    } finally {
      setLoading(false);
    }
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
