import { useMemo } from "react";
import { StyleSheet, View } from "react-native";
import {
  selectLinguisticLabShowAudioLoadingIndicators,
  selectLinguisticLabShowLatency,
  selectLinguisticLabShowRuntimeStats,
  selectLinguisticLabShowSpeakerLabels,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useWatched } from "#/platform/Watched";
import type { ConversationSegment } from "../segments/ConversationSegment";
import { LinguisticConversation } from "./conversation/LinguisticConversation";
import { isPlaybackLocked } from "./interactionRules";
import type { LabSituation } from "./labSituation";
import { ModelWarning } from "./models/ModelWarning";
import { RetryLoading } from "./models/RetryLoading";

export function LabConversation(situation: LabSituation) {
  const { desk, isAllowed, settings } = situation;
  const isLocked = useWatched(desk.lab.state, isPlaybackLocked);
  const actions = useMemo(
    () => ({
      onPlay: (segment: ConversationSegment, playSource: boolean) =>
        void desk.play(segment, playSource),
      onInterrupt: () => desk.lab.interruptPlayback(),
    }),
    [desk],
  );
  return (
    <LinguisticConversation
      {...actions}
      segments={useWatched(desk.lab.state, ({ segments }) => segments)}
      footer={
        <View style={styles.notes}>
          <ModelWarning {...situation} />
          <RetryLoading {...situation} />
        </View>
      }
      isPlaybackLocked={!isAllowed || !settings.automaticPlayback || isLocked}
      showAudioLoadingIndicators={useAppSelector(selectLinguisticLabShowAudioLoadingIndicators)}
      showSpeakerLabels={useAppSelector(selectLinguisticLabShowSpeakerLabels)}
      showLatency={useAppSelector(selectLinguisticLabShowLatency)}
      showRuntimeStats={useAppSelector(selectLinguisticLabShowRuntimeStats)}
    />
  );
}

const styles = StyleSheet.create({ notes: { gap: 12, paddingTop: 12 } });
