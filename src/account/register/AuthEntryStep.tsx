/*
 * Lays out an input, an optional info box, a continue button and an optional section of identity
 * providers in one column. Values, errors and handlers come from the parent through props. The one
 * thing remembered here is whether the info box has ever been visible, which sets the spacing
 * around it.
 */
import { useState } from "react";
import { StyleSheet, type StyleProp, type TextStyle, View, type ViewStyle } from "react-native";
import { hasSsoProviders } from "#/account/sso/providerSettings";
import { SsoProviderButtons } from "#/account/sso/SsoProviderButtons";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { InfoBox } from "#/design/cards/InfoBox";
import { AppTextInput, type AppTextInputProps } from "#/design/inputs/AppTextInput";
import { AppTextSecondary } from "#/design/text/AppText";
import { FormAnswer } from "#/design/page/FormScrollView";
import { useMediaQueries } from "#/design/text/useMediaQueries";

interface AuthEntryStepProps {
  /**
   * Spread after the variant, so a variant given here replaces the default one.
   */
  inputProps: AppTextInputProps;
  continueButton: {
    onPress: () => unknown;
    loading?: boolean;
    disabled?: boolean;
    text: string;
    accessibilityLabel?: string;
  };
  infoBox?: {
    backgroundColor: "T10" | "R10";
    text?: string;
    hide?: boolean;
    containerStyle?: StyleProp<ViewStyle>;
  };
  /**
   * Giving this is not enough to show the section: hasSsoProviders must be true as well.
   */
  ssoSection?: {
    orLabel: string;
    orTextStyle?: StyleProp<TextStyle>;
    buttonsContainerStyle?: StyleProp<ViewStyle>;
  };
}

/** The first step of signing in and up: a field for the user's name or address, and the identity providers. */
export function AuthEntryStep(props: AuthEntryStepProps) {
  const { inputProps, continueButton, infoBox, ssoSection } = props;
  const { isLargeScreen } = useMediaQueries();
  const space = isLargeScreen ? 20 : 16;
  // Goes from false to true once and never back, so the wider spacing remains when the box hides
  // again and the button does not jump by that difference.
  const [hasNoted, setHasNoted] = useState(false);
  // Set during rendering, so the first visible box already has its full margins. The test of
  // hasNoted stops the repetition after one extra render.
  if (infoBox && !infoBox.hide && !hasNoted) setHasNoted(true);
  // Before the box has been seen, its margins are half the space each. On a large screen that is
  // 10 + 10 = 20, the same as the plain spacer used without an info box.
  return (
    <View style={styles.column}>
      <AppTextInput variant="box" {...inputProps} />
      {infoBox ? (
        <FormAnswer style={{ marginVertical: hasNoted ? space : space / 2 }}>
          <InfoBox
            backgroundColor={infoBox.backgroundColor}
            text={infoBox.text}
            hide={infoBox.hide}
            keepsRoom
            containerStyling={infoBox.containerStyle}
          />
        </FormAnswer>
      ) : (
        <View style={{ height: space }} />
      )}
      <CallToActionButton {...continueButton} pressableStyle={styles.button} />
      {ssoSection && hasSsoProviders && (
        <>
          <AppTextSecondary style={[styles.or, ssoSection.orTextStyle]}>
            {ssoSection.orLabel}
          </AppTextSecondary>
          <SsoProviderButtons containerStyle={ssoSection.buttonsContainerStyle} />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { width: "100%", maxWidth: 500, alignSelf: "center" },
  button: { width: "100%" },
  or: { textAlign: "center", marginVertical: 24 },
});
