import CircleX from "lucide-react-native/icons/circle-x";
import ShieldCheck from "lucide-react-native/icons/shield-check";
import { StyleSheet, View } from "react-native";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { MissingVoice } from "#/live_translate/box/MissingVoice";
import { FailedTranslation } from "#/live_translate/output/FailedTranslation";
import {
  type ConversationBubblePalette,
  bubblePalettes,
} from "#/live_translate/look/bubblePalettes";
import { LiveTranslatePlayButton } from "#/live_translate/look/LiveTranslatePlayButton";
import { BubbleDivider, SpeechBubble } from "#/live_translate/look/SpeechBubble";
import type { GeneratedAudioStatus } from "#/live_translate/speech/StreamingTtsRequest";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppText } from "#/texts/appText";
import type { ShownTurn } from "../conversationState";
import { BubbleText, tellVerified } from "./BubbleText";

interface HandsFreeConversationBubbleProps {
  turn: ShownTurn;
  /** Playback of the translation. */
  playbackStatus?: GeneratedAudioStatus;
  /** The bubble is being discarded. */
  isLeaving?: boolean;
  /** Some bubble is being discarded. Meanwhile none can be discarded or played. */
  isLocked?: boolean;
  /** The conversation is stopping. Meanwhile the translation can't be played. */
  isVoiceLocked?: boolean;
  onDiscard?: () => void;
  onReplay?: () => void;
  onRetry?: () => void;
}

const ICON_SIZE = 26;
const sides = { driver: "start", responder: "end", unknown: "middle" } as const;

/** One turn in both languages. Its colour and side show the speaker. */
export function HandsFreeConversationBubble(props: HandsFreeConversationBubbleProps) {
  const { turn, onRetry } = props;
  const palette = bubblePalettes[turn.speakerColorVariant];
  const isWhollyVerified = turn.usesVerifiedTranslation;
  const isBrokenOff = turn.bubbleState === "brokenOff";
  const hasFailed = isBrokenOff || turn.bubbleState === "failed";
  const shared = { isWhollyVerified, palette };
  return (
    <SpeechBubble
      testID={`bubble-${turn.speaker}`}
      side={sides[turn.speaker]}
      color={isWhollyVerified ? palette.verifiedBackgroundColor : palette.backgroundColor}
    >
      <View style={styles.header}>
        <View style={styles.source}>
          <BubbleText
            {...shared}
            text={turn.sourceText}
            segments={turn.sourceSegments}
            languageCode={turn.languageCode}
          />
        </View>
        {isWhollyVerified ? <Shield color={palette.verifiedIconColor} /> : null}
      </View>
      {turn.translatedText || turn.bubbleState === "translating" || hasFailed ? (
        <BubbleDivider palette={palette} />
      ) : null}
      {turn.translatedText ? (
        <BubbleText
          {...shared}
          isTranslation
          text={turn.translatedText}
          segments={turn.translatedSegments}
          languageCode={turn.translatedSpeechCultureCode}
        />
      ) : turn.bubbleState === "translating" ? (
        <ActivityIndicator size="small" color={palette.playIconColor} />
      ) : hasFailed && onRetry ? (
        <FailedTranslation
          canTryAgain={turn.canTranslate}
          isBrokenOff={isBrokenOff}
          onTryAgain={onRetry}
        />
      ) : null}
      <BubbleActions {...props} palette={palette} />
    </SpeechBubble>
  );
}

function Shield({ color }: { color: string }) {
  return (
    <PressableIcon
      iconWidth={16}
      pressAreaSize={32}
      pressAreaAlignment={PressAreaAlignment.Right}
      accessibilityLabel={useAppText("liveTranslateVerifiedPhrase_text")}
      onPress={tellVerified}
      style={styles.shield}
    >
      {({ pressed }) => (
        <ShieldCheck width={16} height={16} color={color} opacity={pressed ? 0.7 : 1} />
      )}
    </PressableIcon>
  );
}

function BubbleActions(
  props: HandsFreeConversationBubbleProps & { palette: ConversationBubblePalette },
) {
  const { turn, palette, playbackStatus = "idle", isLeaving = false, isLocked = false } = props;
  const { onDiscard, onReplay } = props;
  const discard = useAppText("handsFree_discardSpeechBubble");
  const isMirrored = turn.speaker === LiveTranslateRole.Responder;
  const { Left, Right } = PressAreaAlignment;
  return (
    <View style={[styles.actions, isMirrored && styles.mirrored]}>
      {onDiscard ? (
        <PressableIcon
          iconWidth={ICON_SIZE}
          pressAreaAlignment={isMirrored ? Right : Left}
          accessibilityLabel={discard}
          disabled={isLocked || !turn.canDiscard}
          loadingComponent={{
            loading: isLeaving,
            component: <ActivityIndicator size="small" color={palette.playIconColor} />,
          }}
          onPress={onDiscard}
        >
          {({ pressed }) => (
            <CircleX
              width={ICON_SIZE}
              height={ICON_SIZE}
              strokeWidth={1.75}
              color={pressed ? palette.playPressedIconColor : palette.playIconColor}
              opacity={isLocked || !turn.canDiscard ? 0.4 : 1}
            />
          )}
        </PressableIcon>
      ) : null}
      {onReplay && turn.canReplay ? (
        <LiveTranslatePlayButton
          status={playbackStatus}
          disabled={isLocked || props.isVoiceLocked}
          pressAreaAlignment={isMirrored ? Left : Right}
          colors={{
            iconColor: palette.playIconColor,
            pressedIconColor: palette.playPressedIconColor,
          }}
          onPress={onReplay}
        />
      ) : null}
      {turn.bubbleState === "finalized" && !turn.canReplay ? (
        <MissingVoice color={palette.playIconColor} />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  header: { flexDirection: "row", alignItems: "flex-start", gap: 8 },
  source: { flexShrink: 1, flexGrow: 1 },
  shield: { marginVertical: -6 },
  actions: { minHeight: 12, flexDirection: "row", justifyContent: "space-between" },
  mirrored: { flexDirection: "row-reverse" },
});
