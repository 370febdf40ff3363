import { StyleSheet, View } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import type { SegmentPlaybackState } from "#/offline/contract/interaction";
import type { ConversationSegment } from "../../segments/ConversationSegment";

const states: Record<SegmentPlaybackState, { label: string; color: string }> = {
  idle: { label: "Waiting", color: atomColors.N50Silver },
  queued: { label: "Loading", color: atomColors.Y80LMRYellowDark },
  ready: { label: "Ready", color: atomColors.T80LMRTealDark },
  playing: { label: "Playing", color: atomColors.B80LMRBlueDark },
  played: { label: "Played", color: atomColors.N70DavysGray },
  interrupted: { label: "Stopped", color: atomColors.Y100GoldenBrown },
  failed: { label: "Failed", color: atomColors.R80LmrRedDark },
};
const loaded: readonly SegmentPlaybackState[] = ["ready", "playing", "played"];

/** The playback state of each part of a bubble. */
export function BubbleAudioParts({ members }: { members: readonly ConversationSegment[] }) {
  if (members.every(({ playback }) => playback === "idle")) return null;
  const count = members.filter(({ playback }) => loaded.includes(playback)).length;
  return (
    <View testID="lab-bubble-audio" style={styles.strip}>
      <AppTextSecondary language="en" fontSizeMultiplier={0.8} maxFontSizeMultiplier={1.2}>
        {`Audio ${count}/${members.length} parts loaded`}
      </AppTextSecondary>
      <View style={styles.parts}>
        {members.map(({ segmentId, playback }, place) => {
          const { label, color } = states[playback];
          return (
            <View
              key={segmentId}
              accessible
              role="img"
              aria-label={`Audio part ${place + 1} of ${members.length}: ${label}`}
              testID={`lab-audio-part-${segmentId}`}
              style={styles.part}
            >
              <View style={[styles.bar, { backgroundColor: color }]} />
              <AppTextSecondary language="en" fontSizeMultiplier={0.8} maxFontSizeMultiplier={1.2}>
                {`${place + 1} · ${label}`}
              </AppTextSecondary>
            </View>
          );
        })}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { gap: 4 },
  parts: { flexDirection: "row", flexWrap: "wrap", columnGap: 12, rowGap: 6 },
  part: { minWidth: 72, gap: 3 },
  bar: { height: 4, borderRadius: 2 },
});
