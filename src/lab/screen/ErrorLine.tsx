import { StyleSheet, View } from "react-native";
import { designSystemSizes } from "#/design/tokens/sizes";
import { hasOfflineText } from "#/offline/texts/offlineEnglish";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { useWatched } from "#/platform/Watched";
import { NoticeText } from "../models/Notice";
import type { OrchestratorCommands } from "../orchestratorContract";

/** Why the last interaction ended. Stays until the next one. */
export function ErrorLine({ lab }: { lab: OrchestratorCommands }) {
  const error = useWatched(lab.state, (now) => now.error);
  const text = useOfflineText();
  return (
    <View aria-live="polite" style={error ? styles.line : undefined}>
      {error ? <NoticeText>{hasOfflineText(error) ? text(error) : error}</NoticeText> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { paddingHorizontal: designSystemSizes.layout.gutter, paddingVertical: 4 },
});
