import { StyleSheet, Text } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomTypography } from "#/design/tokens/atomTypography";
import type { LiveTranslateTextSegment } from "#/live_translate/box/LiveTranslateTextSegmentText";
import type { ConversationBubblePalette } from "#/live_translate/look/bubblePalettes";
import { bubbleText } from "#/live_translate/look/SpeechBubble";
import type { Culture } from "#/services/records";
import { showNotice } from "#/texts/eventTexts";

interface BubbleTextProps {
  text: string;
  segments: readonly LiveTranslateTextSegment[];
  languageCode?: Culture;
  isTranslation?: boolean;
  /** The whole bubble is marked as verified, so its segments aren't. */
  isWhollyVerified: boolean;
  palette: ConversationBubblePalette;
}

export const tellVerified = () => showNotice("sessionLog_badgeVerified");

/** The source text or the translation, with verified segments highlighted. */
export function BubbleText(props: BubbleTextProps) {
  const { text, segments, languageCode, isTranslation, isWhollyVerified, palette } = props;
  return (
    <AppTextSecondary
      language={languageCode}
      fontSizeMultiplier={bubbleText.size}
      maxFontSizeMultiplier={bubbleText.largest}
      style={isTranslation ? bubbleText.translation : bubbleText.source}
    >
      {segments.length === 0
        ? text
        : segments.flatMap((segment, at) => [
            at > 0 ? " " : "",
            <Segment
              key={segment.id}
              segment={segment}
              palette={isWhollyVerified ? undefined : palette}
            />,
          ])}
    </AppTextSecondary>
  );
}

interface SegmentProps {
  segment: LiveTranslateTextSegment;
  /** Missing if the segment must not be highlighted. */
  palette?: ConversationBubblePalette;
}

function Segment({ segment, palette }: SegmentProps) {
  const isHeavy = segment.highlightedVerified && segment.boldWhenHighlightedVerified;
  const heavy = isHeavy && styles.heavy;
  if (!palette || !(segment.verified || segment.highlightedVerified))
    return <Text style={heavy}>{segment.text}</Text>;
  const colors = {
    backgroundColor: palette.verifiedBackgroundColor,
    color: palette.verifiedIconColor,
  };
  return (
    <Text onPress={tellVerified} style={[styles.verified, colors, heavy]}>
      {segment.text}
    </Text>
  );
}

const styles = StyleSheet.create({
  heavy: { fontWeight: atomTypography.weight.heavy800 },
  verified: { borderRadius: 8, paddingHorizontal: 2, paddingVertical: 1 },
});
