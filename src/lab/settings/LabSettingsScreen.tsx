/*
 * Builds the lab's settings page from sections of switches, a slider and a link to the offline
 * models. The exported screen only decides whether there is a page at all; the inner components
 * read and change the settings. Each value lives in the app's store, so nothing has to be saved on
 * leaving. Turn taking is a component of its own because its slider and its noise switch depend on
 * a stored value and on whether offline inference is available.
 */
import { useNavigation } from "@react-navigation/native";
import Download from "lucide-react-native/icons/download";
import { MenuSection } from "#/design/cards/MenuSection";
import { PlainMenuItem } from "#/design/cards/PlainMenuItem";
import { SliderMenuItem } from "#/design/cards/SliderMenuItem";
import { Page } from "#/design/page/Page";
import { atomColors } from "#/design/tokens/atomColors";
import { offlineUnavailableReason } from "#/offline/inference/inferenceModule";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { isWebBuild } from "#/platform/target";
import type { AppNavigation } from "#/routes/params";
import { GlobalRoutes } from "#/routes/routes";
import { LINGUISTIC_LAB_FLAG_KEY } from "#/services/remoteConfig";
import * as settings from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { LabSetting } from "./LabSetting";
import { LabSwitch } from "./LabSwitch";

/** What the lab shows and how long it lets people pause. */
export function LabSettingsScreen() {
  // Called before the build is checked, because a hook has to run on each render.
  const isOn = useFeatureFlag({ flagKey: LINGUISTIC_LAB_FLAG_KEY });
  // Without the flag, or in a web build, the screen stays empty. The page is a separate component,
  // so its hooks don't run in that case.
  return isOn && !isWebBuild ? <LabSettings /> : null;
}

/**
 * Each switch gets a selector and a setter, and both have to belong to the same setting. With a
 * mixed pair, a switch would show one setting and change another.
 */
function LabSettings() {
  const navigation = useNavigation<AppNavigation>();
  const text = useOfflineText();
  return (
    <Page edgeToEdge>
      <MenuSection title={text("linguisticLab_modelsAndRuntime")}>
        <PlainMenuItem
          text={text("offline_modelsTitle")}
          icon={<Download width={24} height={24} color={atomColors.T80LMRTealDark} />}
          onPressed={() => navigation.navigate(GlobalRoutes.LabModels)}
        />
      </MenuSection>
      <MenuSection title={text("linguisticLab_statisticsAndDiagnostics")}>
        <LabSwitch
          title={text("linguisticLab_showLatency")}
          description={text("linguisticLab_latencyDescription")}
          select={settings.selectLinguisticLabShowLatency}
          store={settings.setLinguisticLabShowLatency}
        />
        <LabSwitch
          title={text("linguisticLab_showModelPreparation")}
          description={text("linguisticLab_modelPreparationDescription")}
          select={settings.selectLinguisticLabShowModelPreparation}
          store={settings.setLinguisticLabShowModelPreparation}
        />
        <LabSwitch
          title={text("linguisticLab_showRuntimeStats")}
          description={text("linguisticLab_runtimeStatsDescription")}
          select={settings.selectLinguisticLabShowRuntimeStats}
          store={settings.setLinguisticLabShowRuntimeStats}
        />
        <LabSwitch
          title={text("linguisticLab_showResourceUsage")}
          description={text("linguisticLab_resourceUsageDescription")}
          select={settings.selectLinguisticLabShowResourceUsage}
          store={settings.setLinguisticLabShowResourceUsage}
        />
      </MenuSection>
      <TurnTaking title={text("linguisticLab_turnTaking")} />
      <MenuSection title={text("linguisticLab_conversationDisplay")}>
        <LabSwitch
          title={text("linguisticLab_showAudioLoadingIndicators")}
          description={text("linguisticLab_audioLoadingIndicatorsDescription")}
          select={settings.selectLinguisticLabShowAudioLoadingIndicators}
          store={settings.setLinguisticLabShowAudioLoadingIndicators}
        />
        <LabSwitch
          title={text("linguisticLab_showSpeakerLabels")}
          description={text("linguisticLab_speakerLabelsDescription")}
          select={settings.selectLinguisticLabShowSpeakerLabels}
          store={settings.setLinguisticLabShowSpeakerLabels}
        />
      </MenuSection>
    </Page>
  );
}

/**
 * Serves as the title of the dialog and, followed by the current value, as the label of the
 * slider.
 */
const TURN_SILENCE = "Turn silence";
/**
 * Speaks of the next session because this page only stores the value; it does nothing to a session
 * itself.
 */
const TURN_SILENCE_DESCRIPTION =
  "Choose how long you can pause before the app considers your turn finished. Increase this to allow longer pauses mid-sentence, or decrease it for faster automatic playback. Applies to your next session.";

function TurnTaking({ title }: { title: string }) {
  const dispatch = useAppDispatch();
  const text = useOfflineText();
  // In milliseconds, while the label shows seconds: 1500 becomes "1.5 s". The slider's step of 100
  // ms is just the one decimal shown, so each step changes the label.
  const silence = useAppSelector(settings.selectLinguisticLabTurnSilenceTimeoutMs);
  const noiseDescription = text("linguisticLab_excludeNoiseFromTurnSilenceDescription");
  // Does two jobs: if set, it disables the noise switch, and as a text key it replaces the usual
  // description with the reason. The stored choice isn't touched, and useSurroundings ignores it
  // for as long as the reason exists.
  const unavailable = offlineUnavailableReason();
  return (
    <MenuSection title={title}>
      <LabSetting title={TURN_SILENCE} description={TURN_SILENCE_DESCRIPTION}>
        <SliderMenuItem
          text={`${TURN_SILENCE}: ${(silence / 1000).toFixed(1)} s`}
          minimumValue={settings.MIN_TURN_SILENCE_TIMEOUT_MS}
          maximumValue={settings.MAX_TURN_SILENCE_TIMEOUT_MS}
          step={100}
          currentValue={silence}
          updateValue={(ms) => dispatch(settings.setLinguisticLabTurnSilenceTimeoutMs(ms))}
        />
      </LabSetting>
      <LabSwitch
        title={text("linguisticLab_showTurnSilenceCountdown")}
        description={text("linguisticLab_turnSilenceCountdownDescription")}
        select={settings.selectLinguisticLabShowTurnSilenceCountdown}
        store={settings.setLinguisticLabShowTurnSilenceCountdown}
      />
      <LabSwitch
        title={text("linguisticLab_excludeNoiseFromTurnSilence")}
        description={unavailable ? text(unavailable) : noiseDescription}
        select={settings.selectLinguisticLabExcludeNoiseFromTurnSilence}
        store={settings.setLinguisticLabExcludeNoiseFromTurnSilence}
        disabled={!!unavailable}
      />
    </MenuSection>
  );
}
