import { memo, useState } from "react";
import { StyleSheet, useWindowDimensions, View } from "react-native";
import { PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";
import { bubblePalettes } from "#/live_translate/look/bubblePalettes";
import { LiveTranslatePlayButton } from "#/live_translate/look/LiveTranslatePlayButton";
import { BubbleDivider, SpeechBubble } from "#/live_translate/look/SpeechBubble";
import { selectTextScaleMultiplier } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import type { ConversationSegment } from "../../segments/ConversationSegment";
import { BubbleAudioParts } from "./BubbleAudioParts";
import { type BubbleContents, bubbleContents } from "./bubbleContents";
import { BubbleLatency } from "./BubbleLatency";
import { BubbleRuntimeStats } from "./RuntimeStats";
import { GeneratedBubbleText } from "./GeneratedBubbleText";
import { UntranslatedNotice } from "./UntranslatedNotice";

/** What the user wants to know beside the words. */
export interface BubbleDetails {
  showAudioLoadingIndicators: boolean;
  showSpeakerLabels: boolean;
  showLatency: boolean;
  showRuntimeStats: boolean;
}

interface ConversationBubbleProps extends BubbleDetails {
  members: readonly ConversationSegment[];
  textScale: number;
  isPlaybackLocked: boolean;
  onPlay: (segment: ConversationSegment, playSource: boolean) => void;
  onInterrupt: () => void;
}

function Bubble(props: ConversationBubbleProps) {
  const { members, textScale, isPlaybackLocked, onPlay, onInterrupt } = props;
  const contents = bubbleContents(members);
  const { place, isPlaying, playTarget, translation } = contents;
  const palette = bubblePalettes[contents.color];
  const isMirrored = place === "end";
  const { Left, Right } = PressAreaAlignment;
  const { minHeight, onLayout } = useKeptHeight(textScale, translation !== "");
  return (
    <SpeechBubble
      testID="lab-conversation-bubble"
      side={place}
      color={palette.backgroundColor}
      onLayout={onLayout}
      style={[styles.bubble, !contents.isTyped && { minHeight }]}
    >
      <View style={[styles.row, isMirrored && styles.mirrored]}>
        <View style={styles.words}>
          {props.showSpeakerLabels && <SpeakerLabel {...contents} />}
          <GeneratedBubbleText
            text={contents.sourceText}
            textScale={textScale}
            language={contents.sourceLanguage}
          />
          {contents.untranslated && <UntranslatedNotice {...contents.untranslated} />}
          {translation !== "" && (
            <>
              <BubbleDivider testID="lab-translation-divider" palette={palette} />
              <GeneratedBubbleText
                translation
                text={translation}
                textScale={textScale}
                language={contents.translationLanguage}
              />
            </>
          )}
        </View>
        {contents.hasFailedAudio && (
          <AppTextSecondary language="en" fontSizeMultiplier={0.85} style={styles.failed}>
            Audio failed
          </AppTextSecondary>
        )}
        <LiveTranslatePlayButton
          status={isPlaying ? "playingAudio" : "idle"}
          colors={{
            iconColor: atomColors.N70DavysGray,
            pressedIconColor: palette.playPressedIconColor,
          }}
          pressAreaAlignment={isMirrored ? Left : Right}
          disabled={!isPlaying && (!playTarget || isPlaybackLocked)}
          onPress={() => {
            if (isPlaying) onInterrupt();
            else if (playTarget) onPlay(playTarget, !playTarget.translation);
          }}
          style={styles.play}
        />
      </View>
      {props.showLatency && <BubbleLatency members={members} />}
      {props.showRuntimeStats && <BubbleRuntimeStats members={members} />}
      {props.showAudioLoadingIndicators && <BubbleAudioParts members={members} />}
    </SpeechBubble>
  );
}

const isSameBubble = (
  { members: before, ...others }: ConversationBubbleProps,
  { members: now, ...rest }: ConversationBubbleProps,
) =>
  before.length === now.length &&
  before.every((member, at) => member === now[at]) &&
  Object.entries(rest).every(([name, value]) => others[name as keyof typeof others] === value);

/** What belongs together of one voice, in both languages. Drawn again only when something in it changes. */
export const ConversationBubble = memo(Bubble, isSameBubble);

/**
 * While what somebody says is written and written again, the bubble grows and never shrinks. A sentence that was
 * broken off has lost its translation, and the room for it goes too.
 */
function useKeptHeight(textScale: number, isTranslated: boolean) {
  const { width, fontScale } = useWindowDimensions();
  const textSize = useAppSelector(selectTextScaleMultiplier);
  const sizes = [width, fontScale, textScale, textSize, isTranslated].join();
  const [kept, setKept] = useState({ sizes, height: 0 });
  if (kept.sizes !== sizes) setKept({ sizes, height: 0 });
  return {
    minHeight: kept.height,
    onLayout: ({ nativeEvent }: { nativeEvent: { layout: { height: number } } }) => {
      const { height } = nativeEvent.layout;
      setKept((last) => (height > last.height ? { ...last, height } : last));
    },
  };
}

function SpeakerLabel({ isTyped, speakerIndex }: BubbleContents) {
  const known = speakerIndex === undefined ? "Unknown speaker" : `Speaker ${speakerIndex + 1}`;
  return (
    <AppTextBoldSecondary language="en" fontSizeMultiplier={0.85} style={styles.label}>
      {isTyped ? "Typed input" : known}
    </AppTextBoldSecondary>
  );
}

const styles = StyleSheet.create({
  bubble: { maxWidth: "92%", paddingBottom: 12, gap: 8 },
  row: { flexDirection: "row", alignItems: "center", gap: 8 },
  mirrored: { flexDirection: "row-reverse" },
  words: { flexShrink: 1, flexGrow: 1 },
  play: { marginVertical: -8 },
  label: { color: theme.text.pale, marginBottom: 4 },
  failed: { color: atomColors.R80LmrRedDark, maxWidth: 64, textAlign: "center" },
});
