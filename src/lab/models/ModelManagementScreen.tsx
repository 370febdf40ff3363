/*
 * Lists the offline models in the order of their work, with a button to download all that are
 * missing and one card per entry. On opening, the store is refreshed once, and the batch download
 * stays disabled until that has succeeded. Errors from the refresh and refusals from the cards
 * share one `error` state, so the latest replaces the one before.
 */
import { useEffect, useState } from "react";
import { StyleSheet } from "react-native";
import { Page } from "#/design/page/Page";
import { AppTextSecondary } from "#/design/text/AppText";
import { theme } from "#/design/tokens/theme";
import { getOfflineAdapterIds } from "#/offline/catalogue/adapterIds";
import { offlineUnavailableReason } from "#/offline/inference/inferenceModule";
import { offlineModelStore, offlineRegistry } from "#/offline/offlineRuntime";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { isWebBuild } from "#/platform/target";
import { LINGUISTIC_LAB_FLAG_KEY } from "#/services/remoteConfig";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { BatchDownload } from "./BatchDownload";
import { EmptyCard, ModelCard } from "./ModelCard";
import { modelEntries } from "./modelEntries";
import { Notice } from "./Notice";

/** The models that work without a network: what is there, what is missing, and the room they take. */
export function ModelManagementScreen() {
  const isOn = useFeatureFlag({ flagKey: LINGUISTIC_LAB_FLAG_KEY });
  // `Models` is a component of its own so that its hooks, and with them the refresh of the store,
  // run only where the flag is on and the build isn't for the web.
  return isOn && !isWebBuild ? <Models /> : null;
}

function Models() {
  const text = useOfflineText();
  const { isRefreshed, error, setError } = useRefreshedStore();
  // Besides giving a notice, a reason here disables the batch and keeps the cards from starting
  // downloads. An `error` equal to it isn't shown a second time.
  const unavailable = offlineUnavailableReason();
  const { languageTextDetector } = getOfflineAdapterIds();
  const modelsFor = (adapterId: string) => offlineRegistry.modelsFor(adapterId);
  const entries = modelEntries(offlineModelStore.catalogue, getOfflineAdapterIds(), modelsFor);

  return (
    <Page title={text("offline_modelsTitle")} gap={16}>
      <AppTextSecondary style={styles.note}>{text("offline_devicePerformance")}</AppTextSecondary>
      <Notice code={unavailable} />
      {modelsFor(languageTextDetector).length === 0 && (
        <AppTextSecondary style={styles.note}>
          {text("offline_builtInLanguageDetection")}
        </AppTextSecondary>
      )}
      {error !== unavailable && <Notice code={error} />}
      <BatchDownload isEnabled={isRefreshed && !unavailable} />
      {entries.map(({ model, titleKey }) => {
        // Models that serve no slot have no `titleKey`, so their card carries the bare model name
        // instead of "slot | name".
        const slot = titleKey && text(titleKey);
        // The title key can serve as React key here, since an unserved slot yields exactly one
        // entry.
        if (!model) return <EmptyCard key={titleKey} title={slot ?? ""} />;
        return (
          <ModelCard
            key={model.id}
            model={model}
            title={slot ? `${slot} | ${model.name}` : model.name}
            canRun={!unavailable}
            onRefused={() => setError("offline_modelInUse")}
          />
        );
      })}
    </Page>
  );
}

/** What lies on the device may have changed since the store last looked. */
function useRefreshedStore() {
  const [isRefreshed, setIsRefreshed] = useState(false);
  const [error, setError] = useState<string>();
  // The empty dependency list makes this run once per mount. If the refresh fails, `isRefreshed`
  // stays false and the batch download remains disabled until the screen is opened again.
  useEffect(() => {
    let isLeft = false;
    offlineModelStore.refresh().then(
      () => !isLeft && setIsRefreshed(true),
      () => !isLeft && setError("offline_runtimeUnavailable"),
    );
    // A refresh can't be called back, so its late result is ignored once the screen is gone.
    return () => {
      isLeft = true;
    };
  }, []);
  return { isRefreshed, error, setError };
}

const styles = StyleSheet.create({ note: { color: theme.text.pale } });
