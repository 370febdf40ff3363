import { StyleSheet, View } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { theme } from "#/design/tokens/theme";
import type { RuntimeStatsSnapshot } from "#/offline/contract/stageOutput";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import type { ConversationSegment } from "../../segments/ConversationSegment";

const kinds = [
  ["transcriptionStats", "offline_speechInput"],
  ["translationStats", "offline_translation"],
  ["synthesisStats", "offline_speechOutput"],
] as const;

/** The snapshot with the most memory, of each runtime. */
function largest(snapshots: RuntimeStatsSnapshot[]): RuntimeStatsSnapshot[] {
  const found = new Map<string, RuntimeStatsSnapshot>();
  for (const snapshot of snapshots) {
    const known = found.get(snapshot.runtime);
    if (!known || snapshot.memoryBytes > known.memoryBytes) found.set(snapshot.runtime, snapshot);
  }
  return [...found.values()];
}

/** What ran where for the words of a bubble. */
export function BubbleRuntimeStats({ members }: { members: readonly ConversationSegment[] }) {
  const text = useOfflineText();
  const rows = kinds.flatMap(([kind, label]) =>
    largest(members.flatMap(({ latencies }) => latencies?.[kind] ?? [])).map((stats) => (
      <View key={`${kind} ${stats.runtime}`}>
        <AppTextBoldSecondary fontSizeMultiplier={0.8} maxFontSizeMultiplier={1.2}>
          {text(label)}
        </AppTextBoldSecondary>
        <RuntimeStatsValues stats={stats} />
      </View>
    )),
  );
  if (rows.length === 0) return null;
  return (
    <View testID="lab-bubble-runtime-stats" style={styles.rows}>
      {rows}
    </View>
  );
}

const megabytes = (bytes: number | undefined) =>
  bytes === undefined ? "—" : `${Math.round(bytes / 1024 / 1024)} MB`;

function RuntimeStatsValues({ stats }: { stats: RuntimeStatsSnapshot }) {
  const text = useOfflineText();
  const { runtime, devices, partial, memoryBytes, sampledPeakMemoryBytes } = stats;
  const plan = devices.join("/") || text("linguisticLab_computeUnknown");
  const note = partial && devices.length > 0 ? ` (${text("linguisticLab_computePartial")})` : "";
  return (
    <AppTextSecondary fontSizeMultiplier={0.8} maxFontSizeMultiplier={1.2} style={styles.values}>
      {`${runtime === "coreml" ? "Core ML" : "LiteRT"} · ${text("linguisticLab_computePlan")}: ${plan}${note}\n`}
      {text("linguisticLab_memoryValues", {
        current: megabytes(memoryBytes),
        peak: megabytes(sampledPeakMemoryBytes),
      })}
    </AppTextSecondary>
  );
}

const styles = StyleSheet.create({ rows: { gap: 4 }, values: { color: theme.text.pale } });
