/*
 * Shows one notice about what stops offline work, with buttons that lead out of it. A notice from
 * the desk with any reason but missing models comes first; otherwise the notice is built afresh
 * from the list of missing models, and with none missing nothing is rendered.
 */
import { useNavigation } from "@react-navigation/native";
import { StyleSheet } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import type { AppNavigation } from "#/routes/params";
import { GlobalRoutes } from "#/routes/routes";
import { useWatched } from "#/platform/Watched";
import type { OfflineNotice } from "../LabDesk";
import type { LabSituation } from "../labSituation";

/** What keeps the lab from working on the device, and the way out. */
export function ModelWarning({ desk, models: { missing } }: LabSituation) {
  const navigation = useNavigation<AppNavigation>();
  const text = useOfflineText();
  // A desk notice about missing models is not shown as it stands. If it named two models and one
  // has since arrived, the box lists just the one still in the missing list.
  const told = useWatched(desk.state, ({ notice }) => notice);
  // Models may have come since it was told that they are missing.
  const notice: OfflineNotice | undefined =
    told && told.reason !== "offline_modelsRequired"
      ? told
      : missing.length > 0
        ? { reason: "offline_modelsRequired", models: missing }
        : undefined;
  if (!notice) return null;
  // A notice built from the missing list has no unsupported part, so the language details and the
  // button that turns speech output off can come only from the desk's notice.
  const { reason, models, unsupported } = notice;
  // The stop is awaited, so the models page opens only after the desk has finished stopping.
  const openModels = async () => {
    await desk.stop();
    navigation.navigate(GlobalRoutes.LabModels);
  };
  return (
    <Announced text={[text(reason), ...models].join(", ")} isUrgent style={styles.box}>
      <AppTextSecondary>{text(reason)}</AppTextSecondary>
      {unsupported && (
        <AppTextSecondary>
          {text("offline_unsupportedLanguages", {
            model: unsupported.model,
            languages: unsupported.languages.join(", "),
          })}
        </AppTextSecondary>
      )}
      {unsupported?.speechOutput && (
        <CallToActionButton
          text={text("offline_disableSpeechOutput")}
          buttonVariation="secondary"
          onPress={() => desk.changeSettings({ automaticPlayback: false })}
        />
      )}
      {models.length > 0 && <AppTextBoldSecondary>{models.join(", ")}</AppTextBoldSecondary>}
      <CallToActionButton
        text={text("offline_modelsTitle")}
        buttonVariation="secondary"
        onPress={openModels}
      />
    </Announced>
  );
}

const styles = StyleSheet.create({
  box: { gap: 10, padding: 16, borderRadius: 16, backgroundColor: atomColors.Y10Cornsilk },
});
