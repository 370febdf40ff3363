import { type ReactElement, useCallback, useState } from "react";
import { type ListRenderItemInfo, StyleSheet, View, type ViewStyle } from "react-native";
import { EmptyState, EmptyStateText } from "#/design/states/EmptyState";
import { ConversationList } from "#/live_translate/look/ConversationList";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { groupConversationSegments } from "../../segments/groupConversationSegments";
import type { ConversationSegment } from "../../segments/ConversationSegment";
import { type BubbleDetails, ConversationBubble } from "./ConversationBubble";
import { PinchPicture } from "./PinchPicture";
import { usePinchedScale } from "./usePinchedScale";

interface LinguisticConversationProps extends BubbleDetails {
  segments: ConversationSegment[];
  /** Below the newest words. */
  footer: ReactElement;
  isPlaybackLocked: boolean;
  onPlay: (segment: ConversationSegment, playSource: boolean) => void;
  onInterrupt: () => void;
}

/** All that was said and typed. Two fingers make it larger. */
export function LinguisticConversation({
  segments,
  footer,
  ...bubble
}: LinguisticConversationProps) {
  const { scale, touches } = usePinchedScale();
  const bubbles = groupConversationSegments(segments);
  const { isPlaybackLocked, onPlay, onInterrupt, ...details } = bubble;
  const { showAudioLoadingIndicators, showLatency, showRuntimeStats, showSpeakerLabels } = details;
  const draw = useCallback(
    ({ item }: ListRenderItemInfo<ConversationSegment[]>): ReactElement => (
      <ConversationBubble
        members={item}
        textScale={scale}
        isPlaybackLocked={isPlaybackLocked}
        onPlay={onPlay}
        onInterrupt={onInterrupt}
        showAudioLoadingIndicators={showAudioLoadingIndicators}
        showLatency={showLatency}
        showRuntimeStats={showRuntimeStats}
        showSpeakerLabels={showSpeakerLabels}
      />
    ),
    [
      scale,
      isPlaybackLocked,
      onPlay,
      onInterrupt,
      showAudioLoadingIndicators,
      showLatency,
      showRuntimeStats,
      showSpeakerLabels,
    ],
  );
  return (
    <View {...touches} style={styles.frame}>
      <ConversationList
        data={bubbles}
        keyExtractor={identify}
        renderItem={draw}
        ListEmptyComponent={Empty}
        ListFooterComponent={footer}
        keyboardShouldPersistTaps="always"
        contentContainerStyle={styles.content}
      />
    </View>
  );
}

/** Holds while the bubble grows. */
const identify = ([first]: ConversationSegment[]) =>
  `${first!.turnId}/${first!.bubbleId ?? first!.segmentId}`;

/** With less room its content couldn't be read. */
const SMALLEST_PICTURE = 80;

function Empty() {
  const text = useOfflineText();
  const [room, setRoom] = useState(0);
  const picture = (
    <View style={styles.picture} onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}>
      {room >= SMALLEST_PICTURE && (
        <View style={styles.fitted}>
          <PinchPicture height={room} />
        </View>
      )}
    </View>
  );
  return (
    <EmptyState picture={picture}>
      <EmptyStateText>{text("linguisticLab_pinchToZoomHint")}</EmptyStateText>
    </EmptyState>
  );
}

const styles = StyleSheet.create({
  // In the browser two fingers would enlarge the page.
  frame: { flex: 1, touchAction: "pan-x pan-y" } as ViewStyle,
  // Takes what the texts and the warning below leave.
  picture: { flexGrow: 1, width: 240, maxHeight: 180 },
  fitted: { position: "absolute" },
  content: { maxWidth: "100%", paddingBottom: 12 },
});
