/*
 * Shows one catalogue model as a card with its size, its state, a progress bar during a download,
 * notices and at most one button. The status is watched in `offlineModelStore`, and its `state`
 * picks both the button's text and the store call from one table. A press only asks the store; the
 * card changes when the store reports a new status, and a rejected call goes to the parent through
 * `onRefused`. A card for work without a model uses the same frame.
 */
import Info from "lucide-react-native/icons/info";
import { type ReactNode, useState } from "react";
import { StyleSheet, View } from "react-native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { watchDoublePresses } from "#/design/buttons/doublePress";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { ProgressBar } from "#/design/states/ProgressBar";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";
import type { OfflineModel } from "#/offline/catalogue/offlineModel";
import { offlineModelStore } from "#/offline/offlineRuntime";
import { isInUse, type ModelStatus } from "#/offline/store/ModelStore";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { useWatched } from "#/platform/Watched";
import { Notice } from "./Notice";
import { useModelInformation } from "./useModelInformation";

const BYTES_PER_MIB = 1_048_576;

/**
 * `satisfies` makes the compiler demand an entry for each state of `ModelStatus`, while `as const`
 * keeps the text keys literal, so `text(textKey)` stays type-checked.
 */
const actions = {
  missing: { textKey: "offline_download", act: (id: string) => offlineModelStore.download(id) },
  failed: { textKey: "offline_retry", act: (id: string) => offlineModelStore.download(id) },
  cancelled: { textKey: "offline_retry", act: (id: string) => offlineModelStore.download(id) },
  downloading: {
    textKey: "offline_cancel",
    // Being `async`, this gives a promise whatever `cancel` returns, which the `.catch(onRefused)`
    // at the button relies on; an error thrown by `cancel` turns into a rejection as well.
    act: async (id: string) => offlineModelStore.cancel(id),
  },
  installed: { textKey: "offline_remove", act: (id: string) => offlineModelStore.remove(id) },
} as const satisfies Record<ModelStatus["state"], object>;

interface ModelCardProps {
  model: OfflineModel;
  title: string;
  /**
   * False blocks only starting a download or a retry. Cancelling and removing stay possible, so
   * the room can still be freed on a device that can't run models.
   */
  canRun: boolean;
  /**
   * Called when the store's promise for the pressed action rejects, whichever action that was.
   */
  onRefused: () => void;
}

/** One model: what it is, how far it is, and the one thing that can be done with it now. */
export function ModelCard({ model, title, canRun, onRefused }: ModelCardProps) {
  const text = useOfflineText();
  const showInformation = useModelInformation(model);
  // The next press of the same button takes back what this one does.
  const [isDoublePress] = useState(watchDoublePresses);
  // The selector narrows the store to this model's entry. All hooks have to stay above the early
  // return below, since React needs the same hooks in each render.
  const kept = useWatched(offlineModelStore, (models) => models[model.id]);
  if (!kept) return null;
  const { state, downloadedBytes, totalBytes, error } = kept.status;
  const { textKey, act } = actions[state];
  // Bundled models have no button, so their use neither blocks anything nor needs a notice.
  const isBusy = !model.bundled && isInUse(kept, false);
  // With 52,428,800 of 209,715,200 bytes this gives "25%". The cap keeps the text at "100%" if
  // more bytes arrive than `totalBytes` announced.
  const percentage = `${Math.min(100, Math.round((100 * downloadedBytes) / totalBytes))}%`;
  // 52,428,800 bytes become "50.0", as one decimal is kept even when it is zero.
  const size = (totalBytes / BYTES_PER_MIB).toFixed(1);
  return (
    <Card
      title={title}
      aside={
        <PressableIcon
          iconWidth={24}
          accessibilityLabel={`${model.name}: ${text("offline_publisher")}`}
          pressAreaAlignment={PressAreaAlignment.Right}
          onPress={showInformation}
        >
          <Info width={24} height={24} color={theme.primary} />
        </PressableIcon>
      }
    >
      <AppTextSecondary style={styles.pale}>
        {`${size} MiB · ${text(model.bundled ? "offline_bundled" : `offline_${state}`)}`}
      </AppTextSecondary>
      {state === "downloading" && (
        <View style={styles.progress}>
          <View style={styles.bar}>
            <ProgressBar
              value={downloadedBytes}
              maximum={totalBytes}
              text={percentage}
              accessibilityLabel={model.name}
            />
          </View>
          <AppTextSecondary style={styles.pale}>{percentage}</AppTextSecondary>
        </View>
      )}
      {isBusy && <Notice code="offline_modelInUse" />}
      <Notice code={error} />
      {!model.bundled && (
        <CallToActionButton
          text={text(textKey)}
          accessibilityLabel={`${text(textKey)}: ${model.name}`}
          buttonVariation="secondary"
          disabled={isBusy || (!canRun && state !== "installed" && state !== "downloading")}
          onPress={() => {
            // The check comes first, so a press that counts as double never reaches the store.
            // `catch` turns a refusal into the parent's notice; without it the rejection would
            // stay unhandled.
            if (!isDoublePress()) void act(model.id).catch(onRefused);
          }}
          pressableStyle={styles.action}
        />
      )}
    </Card>
  );
}

/** A part of the work that no model does yet. */
export function EmptyCard({ title }: { title: string }) {
  const text = useOfflineText();
  return (
    <Card title={title}>
      <AppTextSecondary style={styles.pale}>{text("offline_noModelAvailable")}</AppTextSecondary>
    </Card>
  );
}

/**
 * Frame of both cards. Without `aside` its wrapper is left out too, so the title, which has `flex:
 * 1`, takes the whole row.
 */
function Card(props: { title: string; aside?: ReactNode; children: ReactNode }) {
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <AppTextBoldSecondary role="heading" {...secondLevel} style={styles.title}>
          {props.title}
        </AppTextBoldSecondary>
        {props.aside && <View style={styles.aside}>{props.aside}</View>}
      </View>
      {props.children}
    </View>
  );
}

/**
 * The cast to `object` lets the spread pass an attribute without a check against the text
 * component's props. It marks the title as a second-level heading for assistive technology.
 */
const secondLevel = { "aria-level": 2 } as object;

const styles = StyleSheet.create({
  card: {
    gap: 12,
    padding: 16,
    borderWidth: 1,
    borderRadius: 12,
    borderColor: atomColors.N40LightGray,
    backgroundColor: atomColors.N10White,
  },
  head: { flexDirection: "row", alignItems: "flex-start", gap: 8 },
  title: { flex: 1 },
  // The area that takes the touch is larger than the icon, and the line isn't to grow by it.
  aside: { marginVertical: -12 },
  pale: { color: theme.text.pale },
  progress: { flexDirection: "row", alignItems: "center", gap: 12 },
  bar: { flex: 1 },
  action: { alignSelf: "flex-start", paddingHorizontal: 24 },
});
