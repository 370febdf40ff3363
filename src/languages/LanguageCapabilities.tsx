/*
 * Turns a language's capability flags into icons, and draws the three of them in a row. Each
 * finder function takes the capabilities and returns a drawing together with a support flag; the
 * row runs the finders in a fixed order and picks the colour from that flag. The finders are
 * exported so that other views can show the same drawings next to text.
 */
import Mic from "lucide-react-native/icons/mic";
import MicOff from "lucide-react-native/icons/mic-off";
import ShieldCheck from "lucide-react-native/icons/shield-check";
import ShieldOff from "lucide-react-native/icons/shield-off";
import Volume1 from "lucide-react-native/icons/volume-1";
import Volume2 from "lucide-react-native/icons/volume-2";
import VolumeX from "lucide-react-native/icons/volume-x";
import { StyleSheet, View } from "react-native";
import type { Icon } from "#/design/icons/Icon";
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";
import type { Language } from "#/services/records";

type Capabilities = Language["capabilities"];

/** Each capability with the drawing that tells it; not supported ones are greyed. */
export const speechInputIcon = ({ transcription }: Capabilities) => ({
  icon: (transcription ? Mic : MicOff) as Icon,
  isSupported: transcription,
});
/** A smaller speaker stands for recorded voices only. */
export const speechOutputIcon = ({ machineVoice, verifiedPhrases }: Capabilities) => ({
  icon: (machineVoice ? Volume2 : verifiedPhrases ? Volume1 : VolumeX) as Icon,
  isSupported: machineVoice || verifiedPhrases,
});
export const verifiedPhrasesIcon = ({ verifiedPhrases }: Capabilities) => ({
  icon: (verifiedPhrases ? ShieldCheck : ShieldOff) as Icon,
  isSupported: verifiedPhrases,
});

interface LanguageCapabilitiesProps {
  language: Language;
  isSelected: boolean;
  iconSize: number;
}

/**
 * The icons are hidden from screen readers on both platforms, so whoever shows this row has to put
 * the same facts into words, as a label on the button around it for example.
 */
export function LanguageCapabilities({
  language,
  isSelected,
  iconSize,
}: LanguageCapabilitiesProps) {
  // Selection recolours just the supported icons. An unsupported one stays grey in a selected row
  // too, so the difference remains visible.
  const active = isSelected ? theme.primary : atomColors.N80Jet;
  return (
    <View style={styles.icons} aria-hidden importantForAccessibility="no-hide-descendants">
      {[speechInputIcon, speechOutputIcon, verifiedPhrasesIcon].map((find) => {
        // Renamed with a capital because JSX treats lowercase tags as built-in elements. The
        // finder's function name serves as the React key, so the names in this list have to differ
        // from each other.
        const { icon: Drawing, isSupported } = find(language.capabilities);
        return (
          <Drawing
            key={find.name}
            width={iconSize}
            height={iconSize}
            color={isSupported ? active : atomColors.N60SpanishGray}
          />
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({ icons: { flexDirection: "row", alignItems: "center", gap: 8 } });
