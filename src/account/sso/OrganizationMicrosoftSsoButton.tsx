import { StyleSheet } from "react-native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { signIn } from "#/platform/signIn";
import { parseScopes } from "./organizationSso";
import { google, microsoftSsoRedirectUrl } from "./providerSettings";

interface OrganizationMicrosoftSsoButtonProps {
  clientId: string;
  issuer: string;
  scopes?: string;
  buttonText: string;
  disabled?: boolean;
  loading?: boolean;
  onTokenResponse: (idToken: string) => Promise<void>;
  /** Also called when the user cancels. */
  onAuthError: (error: unknown) => void;
}

/** Lets the user sign in at their organization's own identity provider. */
export function OrganizationMicrosoftSsoButton(props: OrganizationMicrosoftSsoButtonProps) {
  const { clientId, issuer, scopes, buttonText, onTokenResponse, onAuthError } = props;

  const press = async () => {
    try {
      const { idToken } = await signIn.authorize({
        issuer,
        clientId,
        redirectUrl: microsoftSsoRedirectUrl,
        scopes: parseScopes(scopes),
        parameters: { prompt: "select_account" },
        givesPagesTheToken: issuer === google.issuer,
      });
      await onTokenResponse(idToken);
    } catch (error) {
      onAuthError(error);
    }
  };

  return (
    <CallToActionButton
      text={buttonText}
      accessibilityLabel={buttonText}
      disabled={props.disabled}
      loading={props.loading}
      pressableStyle={styles.button}
      // Each press is passed on: while the provider's window is open, it brings that to the front.
      onPress={() => void press()}
    />
  );
}

const styles = StyleSheet.create({
  button: { width: "100%", maxWidth: 400, alignSelf: "center" },
});
