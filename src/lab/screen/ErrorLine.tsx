import { StyleSheet } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { designSystemSizes } from "#/design/tokens/sizes";
import { hasOfflineText } from "#/offline/texts/offlineEnglish";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { useOwnText } from "#/texts/ownTexts";
import { useWatched } from "#/platform/Watched";
import { NoticeText } from "../models/Notice";
import type { OrchestratorCommands } from "../orchestratorContract";

/** Why the last interaction ended, until the next one; or that somebody has to say something again. */
export function ErrorLine({ lab }: { lab: OrchestratorCommands }) {
  const error = useWatched(lab.state, (now) => now.error);
  const hasMissedSomebody = useWatched(lab.state, (now) => now.hasMissedSomebody);
  const text = useOfflineText();
  const notHeard = useOwnText("notHeard");
  const failure = hasOfflineText(error) ? text(error) : error;
  const shown = failure ?? (hasMissedSomebody ? notHeard : undefined);
  return (
    <Announced text={failure} style={shown ? styles.line : undefined}>
      {shown ? <NoticeText>{shown}</NoticeText> : null}
    </Announced>
  );
}

const styles = StyleSheet.create({
  line: { paddingHorizontal: designSystemSizes.layout.gutter, paddingVertical: 4 },
});
