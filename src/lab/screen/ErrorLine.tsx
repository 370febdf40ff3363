import { StyleSheet } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { designSystemSizes } from "#/design/tokens/sizes";
import { hasOfflineText } from "#/offline/texts/offlineEnglish";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { useOwnText } from "#/texts/ownTexts";
import { useWatched } from "#/platform/Watched";
import { NoticeText } from "../models/Notice";
import type { OrchestratorCommands } from "../orchestratorContract";

/** Says why the last interaction has failed, or during one that the user should wait or repeat a sentence. */
export function ErrorLine({ lab }: { lab: OrchestratorCommands }) {
  const error = useWatched(lab.state, (now) => now.error);
  const hasMissedSomebody = useWatched(lab.state, (now) => now.hasMissedSomebody);
  const isLineSlow = useWatched(lab.state, (now) => now.isLineSlow);
  const text = useOfflineText();
  const notHeard = useOwnText("notHeard");
  const lineSlow = useOwnText("lineSlow");
  const failure = hasOfflineText(error) ? text(error) : error;
  const notice = hasMissedSomebody ? notHeard : isLineSlow ? lineSlow : undefined;
  const shown = failure ?? notice;
  return (
    <Announced text={failure} style={shown ? styles.line : undefined}>
      {shown ? <NoticeText>{shown}</NoticeText> : null}
    </Announced>
  );
}

const styles = StyleSheet.create({
  line: { paddingHorizontal: designSystemSizes.layout.gutter, paddingVertical: 4 },
});
