/*
 * Shows one button that starts the download of the missing models or cancels the running batch,
 * with progress and failures below it. `useModelDownloads` supplies the state and both actions;
 * the component itself only keeps the double press check.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { watchDoublePresses } from "#/design/buttons/doublePress";
import { ProgressBar } from "#/design/states/ProgressBar";
import { AppTextSecondary } from "#/design/text/AppText";
import { theme } from "#/design/tokens/theme";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { Notice } from "./Notice";
import { useModelDownloads } from "./useModelDownloads";

/** Gets everything that is missing with one press. */
export function BatchDownload({ isEnabled }: { isEnabled: boolean }) {
  const text = useOfflineText();
  const { download, cancel, progress, count } = useModelDownloads(isEnabled);
  // Progress can be there without a running batch. Then the bar stays visible while the button
  // offers the download again.
  const isRunning = !!progress?.running;
  // Passed uncalled, so React creates the check once and keeps it across renders. A new one for
  // each render would forget the previous press.
  const [isDoublePress] = useState(watchDoublePresses);
  const downloadOrCancel = () => {
    // The button changes its meaning as soon as the batch runs, so the second half of a double
    // press would cancel what the first half started.
    if (!isDoublePress()) (isRunning ? cancel : download)();
  };
  const { completed = 0, total = 0, failed = 0 } = progress ?? {};
  // Serves as the bar's text, its accessibility label and the announced line, so all three agree.
  const told = text("offline_downloadBatchProgress", { completed, total });
  return (
    <View style={styles.box}>
      <CallToActionButton
        text={
          isRunning
            ? text("offline_cancelDownloads")
            : text("offline_downloadMissingModels", { count })
        }
        buttonVariation={isRunning ? "secondary" : "primary"}
        disabled={!isRunning && (!isEnabled || count === 0)}
        onPress={downloadOrCancel}
      />
      {progress && (
        <View style={styles.progress}>
          <ProgressBar value={completed} maximum={total} text={told} accessibilityLabel={told} />
          <Announced text={told}>
            <AppTextSecondary fontSizeMultiplier={0.9} style={styles.told}>
              {told}
            </AppTextSecondary>
          </Announced>
        </View>
      )}
      {failed > 0 && <Notice code="offline_downloadBatchFailures" count={failed} />}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { gap: 12 },
  progress: { gap: 6 },
  told: { color: theme.text.pale },
});
