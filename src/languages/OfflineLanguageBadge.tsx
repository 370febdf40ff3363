import Languages from "lucide-react-native/icons/languages";
import Mic from "lucide-react-native/icons/mic";
import MicOff from "lucide-react-native/icons/mic-off";
import Volume2 from "lucide-react-native/icons/volume-2";
import VolumeX from "lucide-react-native/icons/volume-x";
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import type { Icon } from "#/design/icons/Icon";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { isWebBuild } from "#/platform/target";
import type { Language } from "#/services/records";
import { modelDescriptions } from "#/offline/catalogue/modelDescriptions";
import { offlineLanguageSupport } from "#/offline/catalogue/offlineLanguageSupport";
import { useOfflineText } from "#/offline/texts/useOfflineText";

/** What works without network in a language, for the rows of language lists. */
export const renderOfflineLanguageBadge = (language: Language): ReactNode =>
  isWebBuild ? null : <OfflineLanguageBadge language={language} />;

function OfflineLanguageBadge({ language }: { language: Language }) {
  const { isTablet } = useMediaQueries();
  const size = isTablet ? 22 : 16;
  const { translation, speechInput, speechOutput } = offlineLanguageSupport(
    language,
    modelDescriptions,
  );
  const text = useOfflineText();
  const texts = [
    text(translation ? "offline_textTranslationSupported" : "offline_textTranslationUnsupported"),
    text(speechInput ? "offline_speechInputSupported" : "offline_speechInputUnsupported"),
    text(speechOutput ? "offline_speechOutputSupported" : "offline_speechOutputUnsupported"),
  ];
  const draw = (Drawing: Icon, isSupported: boolean) => (
    <Drawing
      width={size}
      height={size}
      color={isSupported ? atomColors.N80Jet : atomColors.N60SpanishGray}
    />
  );
  return (
    <View
      accessible
      role="img"
      aria-label={`${language.name}: ${texts.join(", ")}`}
      style={styles.badge}
    >
      {draw(Languages, translation)}
      {draw(speechInput ? Mic : MicOff, speechInput)}
      {draw(speechOutput ? Volume2 : VolumeX, speechOutput)}
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    flexDirection: "row",
    alignItems: "center",
    gap: 8,
    minHeight: MIN_PRESSABLE_SIZE,
    paddingRight: designSystemSizes.layout.gutter,
  },
});
