/*
 * Lists six offline model slots with their loading state, for users who asked to see the
 * preparation. The panel looks up which adapter fills each slot; each indicator then reads that
 * adapter's state and error from the store by itself. Both become a single line of text, which is
 * shown and, after a change, announced.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { getOfflineAdapterIds } from "#/offline/catalogue/adapterIds";
import {
  selectModelLoadingError,
  selectModelLoadingState,
} from "#/offline/modelLoading/modelLoadingSection";
import { hasOfflineText, type OfflineTextKey } from "#/offline/texts/offlineEnglish";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { isWebBuild, target } from "#/platform/target";
import { selectLinguisticLabShowModelPreparation } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import type { LabSituation } from "../labSituation";

/**
 * Pairs the key of an adapter with the text key of its label. The order here is the order on the
 * screen, two to a row.
 */
const slots = [
  ["transcriber", "offline_parakeetTranscriberModel"],
  ["translator", "offline_translation"],
  ["synthesizer", "offline_speechOutput"],
  ["voiceActivityDetector", "offline_speechActivity"],
  ["diarizer", "offline_speakerDiarization"],
  ["languageTextDetector", "offline_textLanguageDetection"],
] as const;

/**
 * Must have an entry for each loading state the store can give, as it is indexed by the state
 * directly.
 */
const stateTexts = {
  idle: "offline_modelNotLoaded",
  loading: "offline_modelLoading",
  ready: "offline_modelReady",
  failed: "offline_modelStatusFailed",
} as const;

/** What each model is doing. */
export function ModelLoadingIndicators({ isAllowed, surroundings }: LabSituation) {
  const text = useOfflineText();
  const isWanted = useAppSelector(selectLinguisticLabShowModelPreparation);
  const isOffline = surroundings.executionMode === "offline";
  // All four conditions must hold for the panel to appear: the setting is on, the user is allowed,
  // execution is offline, and this is not a web build.
  if (!isWanted || !isAllowed || !isOffline || isWebBuild) return null;
  const adapterIds = getOfflineAdapterIds();
  return (
    <View testID="model-loading-indicators" style={styles.panel}>
      <AppTextBoldSecondary fontSizeMultiplier={0.85}>
        {text("offline_modelPreparation", { runtime: target === "ios" ? "Core ML" : "LiteRT" })}
      </AppTextBoldSecondary>
      <View style={styles.slots}>
        {slots.map(([slot, label]) => (
          <ModelIndicator key={slot} adapterId={adapterIds[slot]} label={label} />
        ))}
      </View>
    </View>
  );
}

function ModelIndicator({ adapterId, label }: { adapterId?: string; label: OfflineTextKey }) {
  const text = useOfflineText();
  // A slot without an adapter has no state to look up. It counts as idle here, but is told below
  // as having no model available, not as a model that is not loaded.
  const state = useAppSelector((all) =>
    adapterId ? selectModelLoadingState(all, adapterId) : "idle",
  );
  // The error is read only while the state is failed, so an earlier error can't appear beside a
  // model that is loading again.
  const error = useAppSelector((all) =>
    adapterId && state === "failed" ? selectModelLoadingError(all, adapterId) : undefined,
  );
  const isLoading = state === "loading";
  const told = text(adapterId ? stateTexts[state] : "offline_noModelAvailable");
  // An error is added only if it is the key of a known text; any other value is left out, and the
  // line just tells that loading failed.
  const line = `${text(label)}: ${told}${hasOfflineText(error) ? ` · ${text(error)}` : ""}`;
  /** Only changes are read out. */
  const [atFirst, setAtFirst] = useState<string | undefined>(line);
  // The line seen on mounting is kept silent. Once it differs, atFirst becomes undefined for good,
  // so each later line is passed on, even one equal to the first. Setting state while rendering is
  // fine here because the condition is false on the next pass; without the first check it would
  // loop.
  if (atFirst !== undefined && atFirst !== line) setAtFirst(undefined);
  return (
    <Announced
      text={atFirst === undefined ? line : undefined}
      aria-busy={isLoading}
      style={styles.slot}
    >
      {isLoading && (
        <View accessible aria-label={text("offline_modelLoading")}>
          <ActivityIndicator size="small" color={atomColors.T80LMRTealDark} />
        </View>
      )}
      <AppTextSecondary fontSizeMultiplier={0.8} maxFontSizeMultiplier={1.2} style={styles.text}>
        {line}
      </AppTextSecondary>
    </Announced>
  );
}

const styles = StyleSheet.create({
  panel: { gap: 6, padding: 12, borderRadius: 12, backgroundColor: atomColors.N20Cultured },
  slots: { flexDirection: "row", flexWrap: "wrap", rowGap: 4 },
  slot: { width: "50%", flexDirection: "row", alignItems: "center", gap: 6, paddingRight: 8 },
  text: { flexShrink: 1 },
});
