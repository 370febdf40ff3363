/*
 * Shows the buttons of the providers that are available and trades the token from any of them for
 * a session. All buttons share one `handleTokenResponse`, which passes the token to `completeSso`
 * and sorts the outcome: an unreachable backend gives an alert, other errors set a text key whose
 * message appears below the buttons.
 */
import { useState } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { setPersonalizationCompleted } from "#/state/settingsSection";
import { useAppDispatch } from "#/state/storeAccess";
import { InfoBox } from "#/design/cards/InfoBox";
import { designSystemSizes } from "#/design/tokens/sizes";
import { isWebBuild, target } from "#/platform/target";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { foundAppTextMatch, useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { alertGeneral } from "#/texts/generalAlert";
import {
  AppleLoginButton,
  GoogleLoginButton,
  type HandleTokenResponse,
  MicrosoftLoginButton,
} from "./ProviderButtons";
import { google, microsoft } from "./providerSettings";
import { useCompleteSso } from "./useCompleteSso";

/** Signing in with Google, Microsoft or Apple. */
export function SsoProviderButtons({ containerStyle }: { containerStyle?: StyleProp<ViewStyle> }) {
  const dispatch = useAppDispatch();
  const completeSso = useCompleteSso();
  const [errorKey, setErrorKey] = useState<AppTextKey>();
  const errorText = useAppText(errorKey, { useDefaultLanguageFallback: false });

  const handleTokenResponse: HandleTokenResponse = async (token, provider, name) => {
    // Removes the message of an earlier attempt before the new request starts.
    setErrorKey(undefined);
    const data = {
      provider,
      token,
      firstName: name?.firstName || undefined,
      lastName: name?.lastName || undefined,
    };
    // `completeSso` hands this on to run for new accounts only, after it has logged the
    // registration. On the web the personalization setting stays as it is.
    const onNewUser = () => {
      if (!isWebBuild) dispatch(setPersonalizationCompleted(false));
    };
    const address = ApiEndpoints.validateSSOToken();
    // If the screen closed while the provider's window was open, this comes back without a request
    // and with neither `why` nor a message key, so no alert or box follows.
    const outcome = await completeSso({ address, data, source: provider }, onNewUser);
    if (outcome.why === "unreachable") await alertGeneral();
    else setErrorKey(outcome.errorMessageKey);
  };

  // `hasSsoProviders` repeats these conditions for the three buttons, so a change here belongs
  // there too.
  return (
    <View style={[styles.column, containerStyle]}>
      {google.clientId && <GoogleLoginButton handleTokenResponse={handleTokenResponse} />}
      {microsoft.clientId && <MicrosoftLoginButton handleTokenResponse={handleTokenResponse} />}
      {target === "ios" && <AppleLoginButton handleTokenResponse={handleTokenResponse} />}
      {foundAppTextMatch(errorText) && <InfoBox backgroundColor="R10" text={errorText} />}
    </View>
  );
}

/**
 * `containerStyle` is applied after this and can replace the bottom margin.
 */
const styles = StyleSheet.create({
  column: { width: "100%", gap: designSystemSizes.layout.spacing, marginBottom: 32 },
});
