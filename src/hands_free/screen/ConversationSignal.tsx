import Mic from "lucide-react-native/icons/mic";
import Volume2 from "lucide-react-native/icons/volume-2";
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors as c } from "#/design/tokens/atomColors";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { getLanguageDisplayNames } from "#/languages/getLanguageDisplayNames";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useWatched } from "#/platform/Watched";
import { useAppText } from "#/texts/appText";
import type { ConversationControls } from "../conversationState";
import { SoundWave } from "./SoundWave";
import { ThinkingDots } from "./ThinkingDots";

const { Responder } = LiveTranslateRole;
/** Pale while it thinks for somebody, full while it speaks to them. */
const sideColors = {
  driver: { pale: c.T20LightCyan, full: c.T80LMRTealDark, text: c.T100DeepJungle },
  responder: { pale: c.B20UranianBlue, full: c.B90LapisLazuli, text: c.B100PrussianBlue },
  nobody: { pale: c.N30Platinum, full: c.N80Jet, text: c.N80Jet },
};

/** Can be read from two steps away: whether it listens, thinks or speaks, and to whom. */
export function ConversationSignal({ conversation }: { conversation: ConversationControls }) {
  const { state, amplitude } = conversation;
  const activity = useWatched(state, (now) => now.activity);
  const audience = useWatched(state, (now) => now.audience);
  const spoken = useWatched(state, (now) => now.audienceLanguage);
  const labels = {
    listening: useAppText("liveTranslate_speakNow"),
    starting: useAppText("loadingOverlay"),
    thinking: useAppText("liveTranslate"),
    speaking: useAppText("accessibility_play"),
  };
  const colors = sideColors[audience ?? "nobody"];
  const names = getLanguageDisplayNames(spoken?.language, spoken?.speechCultureCode);
  const name = (audience === Responder && names.nativeName) || names.name;

  if (activity === "listening") {
    return (
      <Band color={c.R10MistyRose} label={labels.listening}>
        <Mic width={34} height={34} strokeWidth={2.5} color={c.R70RossoCorsa} />
        <SoundWave amplitude={amplitude} color={c.R60LmrRedLight} />
      </Band>
    );
  }
  if (activity === "speaking") {
    return (
      <Band color={colors.full} label={`${labels.speaking}: ${names.name}`}>
        <Volume2 width={34} height={34} strokeWidth={2.5} color={c.N10White} />
        <Name color={c.N10White} language={spoken?.language.languageCode}>
          {name}
        </Name>
      </Band>
    );
  }
  if (activity === "thinking") {
    return (
      <Band color={colors.pale} label={`${labels.thinking}: ${names.name}`}>
        <ThinkingDots color={colors.text} />
        <Name color={colors.text} language={spoken?.language.languageCode}>
          {name}
        </Name>
      </Band>
    );
  }
  return (
    <Band color={c.N30Platinum} label={labels.starting}>
      <ActivityIndicator size="large" color={c.N80Jet} />
      <Name color={c.N80Jet}>{labels.starting}</Name>
    </Band>
  );
}

interface BandProps {
  color: string;
  /** Not announced: the microphone would hear it. */
  label: string;
  children: ReactNode;
}

const Band = ({ color, label, children }: BandProps) => (
  <View style={styles.place}>
    <View
      role="img"
      aria-label={label}
      testID="conversation-signal"
      style={[styles.band, { backgroundColor: color }]}
    >
      {children}
    </View>
  </View>
);

interface NameProps {
  color: string;
  language?: string;
  children?: string;
}

const Name = ({ color, language, children }: NameProps) =>
  children ? (
    <AppTextBoldSecondary
      language={language}
      fontSizeMultiplier={1.7}
      maxFontSizeMultiplier={2}
      numberOfLines={1}
      adjustsFontSizeToFit
      style={[styles.name, { color }]}
    >
      {children}
    </AppTextBoldSecondary>
  ) : null;

const styles = StyleSheet.create({
  place: { ...pageColumn, paddingHorizontal: designSystemSizes.layout.gutter },
  band: {
    minHeight: 72,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 16,
    paddingHorizontal: 20,
    borderRadius: 20,
  },
  name: { flexShrink: 1 },
});
