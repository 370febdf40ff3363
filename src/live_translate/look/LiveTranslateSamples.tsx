import Copy from "lucide-react-native/icons/copy";
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { TextButton } from "#/design/buttons/TextButton";
import { Row, Sample } from "#/design/gallery/Sample";
import { GradientScrollView } from "#/design/sheets/GradientScrollView";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { selectTextScaleMultiplier } from "#/state/settingsSection";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppSelector } from "#/state/storeAccess";
import { useWatched } from "#/platform/Watched";
import type { GeneratedAudioStatus } from "../speech/StreamingTtsRequest";
import type { TextPlayer } from "../speech/GeneratedAudioPlayer";
import { useGeneratedSpeech } from "../speech/useGeneratedSpeech";
import { LiveTranslatePlayButton } from "./LiveTranslatePlayButton";
import { getLiveTranslateRoleColors } from "./roleColors";
import { TranslationActionBar } from "./TranslationActionBar";
import { VerifiedTranslationFrame } from "./VerifiedTranslationFrame";

interface BoxProps {
  title: string;
  text: string;
  colors: ReturnType<typeof getLiveTranslateRoleColors>;
  status?: GeneratedAudioStatus;
  onPlay?: () => void;
}

function Box({ title, text, colors, status = "idle", onPlay }: BoxProps) {
  return (
    <View style={[styles.box, { backgroundColor: colors.backgroundColor }]}>
      <AppTextBoldSecondary style={[styles.text, { color: colors.titleColor }]}>
        {title}
      </AppTextBoldSecondary>
      <GradientScrollView
        backgroundColor={colors.backgroundColor}
        scrollViewProps={{ contentContainerStyle: styles.text }}
      >
        <AppTextSecondary>{text}</AppTextSecondary>
      </GradientScrollView>
      <TranslationActionBar dividerColor={colors.dividerColor}>
        <TranslationActionBar.Action
          accessibilityLabel="Copy"
          iconWidth={22}
          onPress={() => {}}
          loadingComponent={{
            loading: status === "generatingAudio",
            component: <ActivityIndicator size="small" color={colors.actionIconColor} />,
          }}
        >
          <Copy width={22} height={22} color={colors.actionIconColor} />
        </TranslationActionBar.Action>
        <LiveTranslatePlayButton
          status={status}
          disabled={!onPlay}
          onPress={onPlay ?? (() => {})}
          colors={{
            iconColor: colors.actionIconColor,
            pressedIconColor: colors.pressedButtonColors.color,
          }}
        />
      </TranslationActionBar>
    </View>
  );
}

function SpokenBox({ player, ...box }: BoxProps & { player: TextPlayer }) {
  const { status } = useWatched(player.state);
  const title = `${box.title}: ${status}`;
  return <Box {...box} title={title} status={status} onPlay={player.playOrStop} />;
}

const { Driver, Responder } = LiveTranslateRole;
const spoken = [
  { role: Driver, title: "English", text: "Where does it hurt?", cultureCode: "en-US" },
  {
    role: Responder,
    title: "Spanish",
    text: "Me duele el pecho cuando respiro, y anoche tuve fiebre. ".repeat(4).trim(),
    cultureCode: "es-ES",
  },
];

/** For the gallery. Speech needs a signed-in user. */
export function LiveTranslateSamples() {
  const [verified, setVerified] = useState(false);
  const textScaleMultiplier = useAppSelector(selectTextScaleMultiplier);
  const getPlayer = useGeneratedSpeech();

  return (
    <>
      <Sample title="Verified frame and speech">
        <Row>
          <TextButton
            text={verified ? "Machine translation" : "Verified phrase"}
            onPress={() => setVerified(!verified)}
          />
        </Row>
      </Sample>
      <Sample title="" wide>
        <View style={styles.frame}>
          <VerifiedTranslationFrame
            verified={verified}
            flexDirection="column"
            textScaleMultiplier={textScaleMultiplier}
          >
            {spoken.map(({ role, title, text, cultureCode }) => (
              <SpokenBox
                key={role}
                title={title}
                text={text}
                colors={getLiveTranslateRoleColors(role)}
                player={getPlayer({ playbackId: role, text, cultureCode })}
              />
            ))}
          </VerifiedTranslationFrame>
        </View>
      </Sample>
      <Sample title="Colours and states">
        <Box
          title="Below the threshold"
          text="Withheld"
          colors={getLiveTranslateRoleColors(Driver, false, true)}
          status="generatingAudio"
          onPlay={() => {}}
        />
        <Box
          title="Without machine translation"
          text="Nothing to hear"
          colors={getLiveTranslateRoleColors(Driver, true)}
        />
        <Box
          title="Speaking"
          text="Stops at a press"
          colors={getLiveTranslateRoleColors(Responder)}
          status="playingAudio"
          onPlay={() => {}}
        />
      </Sample>
    </>
  );
}

const styles = StyleSheet.create({
  frame: { height: 480 },
  box: { flex: 1, minHeight: 130, paddingTop: 12 },
  text: { paddingHorizontal: 20, paddingBottom: 12 },
});
