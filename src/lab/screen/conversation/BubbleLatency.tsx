import { StyleSheet } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { theme } from "#/design/tokens/theme";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import type { ConversationSegment } from "../../segments/ConversationSegment";
import { tellLatencies } from "./bubbleLatencies";

export function BubbleLatency({ members }: { members: readonly ConversationSegment[] }) {
  const text = useOfflineText();
  const latencies = members.flatMap((member) => member.latencies ?? []);
  if (latencies.length === 0) return null;
  return (
    <AppTextSecondary
      testID="lab-bubble-latency"
      fontSizeMultiplier={0.8}
      maxFontSizeMultiplier={1.2}
      style={styles.text}
    >
      {tellLatencies(latencies, text)}
    </AppTextSecondary>
  );
}

const styles = StyleSheet.create({ text: { color: theme.text.pale } });
