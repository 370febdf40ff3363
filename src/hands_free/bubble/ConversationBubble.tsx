import CircleX from "lucide-react-native/icons/circle-x";
import ShieldCheck from "lucide-react-native/icons/shield-check";
import { StyleSheet, View } from "react-native";
import Animated from "react-native-reanimated";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { FailedTranslation } from "#/live_translate/output/FailedTranslation";
import { LiveTranslatePlayButton } from "#/live_translate/look/LiveTranslatePlayButton";
import type { GeneratedAudioStatus } from "#/live_translate/speech/StreamingTtsRequest";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import type { ShownTurn } from "../conversationState";
import { type ConversationBubblePalette, getConversationBubblePalette } from "./bubblePalettes";
import { BubbleText, tellVerified } from "./BubbleText";

interface ConversationBubbleProps {
  turn: ShownTurn;
  /** Its translation is spoken, or about to be. */
  playbackStatus?: GeneratedAudioStatus;
  /** It is on its way out. */
  isLeaving?: boolean;
  /** One is: meanwhile none can be thrown out or heard. */
  isLocked?: boolean;
  /** It can't be heard at the moment. */
  isVoiceLocked?: boolean;
  onDiscard?: () => void;
  onReplay?: () => void;
  onRetry?: () => void;
}

const ICON_SIZE = 26;

/** One sentence in both languages. Colour and side say who spoke. */
export function ConversationBubble(props: ConversationBubbleProps) {
  const { turn, onRetry } = props;
  const palette = getConversationBubblePalette(turn);
  const isStill = useAppSelector(selectAccessibilityReduceMotion);
  const isWhollyVerified = turn.usesVerifiedTranslation;
  const shared = { isWhollyVerified, palette };
  return (
    <Animated.View
      testID={`bubble-${turn.speaker}`}
      style={[
        styles.bubble,
        sides[turn.speaker],
        !isStill && styles.recolouring,
        {
          backgroundColor: isWhollyVerified
            ? palette.verifiedBackgroundColor
            : palette.backgroundColor,
        },
      ]}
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
      {turn.translatedText ||
      turn.bubbleState === "translating" ||
      turn.bubbleState === "failed" ? (
        <View style={[styles.divider, { backgroundColor: palette.dividerColor }]} />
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
      ) : turn.bubbleState === "failed" && onRetry ? (
        <FailedTranslation canTryAgain onTryAgain={onRetry} />
      ) : null}
      <BubbleActions {...props} palette={palette} />
    </Animated.View>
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

function BubbleActions(props: ConversationBubbleProps & { palette: ConversationBubblePalette }) {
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
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: {
    maxWidth: "85%",
    minWidth: 140,
    paddingHorizontal: 14,
    paddingTop: 12,
    borderRadius: 18,
  },
  recolouring: { transitionProperty: "backgroundColor", transitionDuration: 220 } as object,
  driver: { alignSelf: "flex-start", borderBottomLeftRadius: 8 },
  responder: { alignSelf: "flex-end", borderBottomRightRadius: 8 },
  unknown: { alignSelf: "center" },
  header: { flexDirection: "row", alignItems: "flex-start", gap: 8 },
  source: { flexShrink: 1, flexGrow: 1 },
  shield: { marginVertical: -6 },
  divider: { height: 1, marginVertical: 8 },
  actions: { minHeight: 12, flexDirection: "row", justifyContent: "space-between" },
  mirrored: { flexDirection: "row-reverse" },
});
const sides = { driver: styles.driver, responder: styles.responder, unknown: styles.unknown };
