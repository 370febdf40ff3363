/*
 * Renders the translated consent sentence with its links inside the running text. The sentence is
 * split into pieces; link pieces become pressable texts that open an address in the in-app
 * browser, and the rest stays plain. The addresses are themselves texts looked up by key, so they
 * can differ by language.
 */
import { StyleSheet } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { theme } from "#/design/tokens/theme";
import { openInAppBrowser } from "#/platform/links";
import { AppTextElementType, extractAppTextElements, useAppText } from "#/texts/appText";
import { alertGeneral } from "#/texts/generalAlert";

/** What a new user agrees to, with links to it. */
export function TermsText() {
  // Links are told apart by typeOrder alone: 0 opens the terms, any other number the privacy
  // policy. A translation therefore has to keep the terms link as the one numbered 0.
  const pieces = extractAppTextElements(useAppText("disclaimerConfirmationImplicit"));
  const terms = useAppText("link_termsAndConditions");
  const privacy = useAppText("link_privacyPolicy");
  // A browser that fails to open ends in a general alert rather than an unhandled rejection.
  const open = (address: string) => openInAppBrowser(address).catch(alertGeneral);

  return (
    <AppTextSecondary fontSizeMultiplier={0.87} maxFontSizeMultiplier={1.5} style={styles.text}>
      {pieces.map(({ text, type, typeOrder }) =>
        type === AppTextElementType.Link ? (
          <AppTextSecondary
            key={`link ${typeOrder}`}
            role="button"
            fontSizeMultiplier={0.87}
            maxFontSizeMultiplier={1.5}
            style={styles.link}
            onPress={() => open(typeOrder === 0 ? terms : privacy)}
          >
            {text}
          </AppTextSecondary>
        ) : (
          text
        ),
      )}
    </AppTextSecondary>
  );
}

const styles = StyleSheet.create({
  text: { textAlign: "center", maxWidth: 260, color: theme.text.pale },
  link: {
    textDecorationLine: "underline",
    fontWeight: atomTypography.weight.heavy800,
    color: atomColors.T90Skobeloff,
  },
});
