/*
 * Shows the app's processor share and memory, or a text saying that they are unavailable. A hook
 * reads a snapshot, stores the figures and plans the next reading, as long as the screen is
 * focused and the app is active. Each snapshot is handed on to the next reading, because the
 * processor share is worked out from two of them.
 */
import { useIsFocused } from "@react-navigation/native";
import { useEffect, useState, useSyncExternalStore } from "react";
import { StyleSheet, View } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { theme } from "#/design/tokens/theme";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { appState } from "#/platform/appState";
import { resourceUsage } from "#/platform/resourceUsage";
import { appCpuPercent, resourceBytes } from "./resourceUsage";

/**
 * Counted from the end of one reading to the start of the next, so readings can't overlap however
 * slow they are.
 */
const PAUSE_MS = 1000;

/** What the app takes of the device, once a second. */
export function LabResourceUsageIndicator() {
  const text = useOfflineText();
  const { cpu, memory } = useResourceUsage();
  return (
    <View testID="lab-resource-usage" style={styles.row}>
      <Metric
        label={text("linguisticLab_appCpu")}
        value={cpu === undefined ? undefined : `${cpu.toFixed(1)}%`}
      />
      <Metric label={text("linguisticLab_appMemory")} value={resourceBytes(memory)} />
    </View>
  );
}

function useResourceUsage(): { cpu?: number; memory?: number } {
  const isActive = useSyncExternalStore(appState.subscribe, appState.current) === "active";
  const isWatching = useIsFocused() && isActive;
  const [usage, setUsage] = useState({});
  useEffect(() => {
    if (!isWatching || !resourceUsage?.getSnapshot) return undefined;
    // Clearing the timer can't recall a reading that is already awaited, so this flag keeps its
    // late answer from being stored or planning another.
    let isOver = false;
    let timer: ReturnType<typeof setTimeout>;
    const sample = async (before?: Awaited<ReturnType<typeof readSnapshot>>) => {
      const now = await readSnapshot();
      if (isOver) return;
      // A failed reading empties both figures, and the next one then starts without a predecessor.
      setUsage(now ? { cpu: appCpuPercent(before, now), memory: now.memoryUsedBytes } : {});
      timer = setTimeout(() => void sample(now), PAUSE_MS);
    };
    void sample();
    return () => {
      isOver = true;
      clearTimeout(timer);
      // Old figures would otherwise still stand there after a pause.
      setUsage({});
    };
  }, [isWatching]);
  return usage;
}

/**
 * Gives undefined both where the platform has no snapshots and where reading one fails.
 */
const readSnapshot = async () => resourceUsage?.getSnapshot?.().catch(() => undefined);

function Metric({ label, value }: { label: string; value: string | undefined }) {
  const unavailable = useOfflineText()("linguisticLab_resourceUnavailable");
  const told = value ?? unavailable;
  return (
    <View accessible role="img" aria-label={`${label}: ${told}`} style={styles.metric}>
      <AppTextSecondary fontSizeMultiplier={0.75} maxFontSizeMultiplier={1.1} style={styles.label}>
        {label}
      </AppTextSecondary>
      <AppTextBoldSecondary fontSizeMultiplier={0.85} maxFontSizeMultiplier={1.2}>
        {told}
      </AppTextBoldSecondary>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", gap: 8, marginTop: -8 },
  metric: { flex: 1, alignItems: "center" },
  label: { color: theme.text.pale },
});
