import { StyleSheet } from "react-native";
import { Announced } from "#/design/announcements/Announced";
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
  const told = hasOfflineText(error) ? text(error) : error;
  return (
    <Announced text={told} style={told ? styles.line : undefined}>
      {told ? <NoticeText>{told}</NoticeText> : null}
    </Announced>
  );
}

const styles = StyleSheet.create({
  line: { paddingHorizontal: designSystemSizes.layout.gutter, paddingVertical: 4 },
});
