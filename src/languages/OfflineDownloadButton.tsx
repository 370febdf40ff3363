import { Pressable, StyleSheet } from "react-native";
import { DownloadIndicator } from "#/content/DownloadIndicator";
import { addOfflineLanguage, removeOfflineLanguage } from "#/content/soundSections";
import { useLanguageOfflineStatus } from "#/content/useLanguageOfflineStatus";
import { useAppDispatch } from "#/state/storeAccess";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { showDialog } from "#/platform/dialog";
import type { Language } from "#/services/records";
import { useAppText } from "#/texts/appText";

/** Adds a language to those kept on the device, or removes it, after a question. */
export function OfflineDownloadButton({
  language,
  isSelected,
  size,
}: {
  language: Language;
  isSelected: boolean;
  size: number;
}) {
  const dispatch = useAppDispatch();
  const offlineStatus = useLanguageOfflineStatus(language);
  const isKept = offlineStatus.isOfflineLanguage;
  const title = useAppText(
    isKept ? "offline_removeOfflineLanguageWarningTitle" : "offline_addOfflineLanguageWarningTitle",
  );
  const message = useAppText(
    isKept
      ? "offline_removeOfflineLanguageWarningMessage"
      : "offline_addOfflineLanguageWarningMessage",
  );
  const cancel = useAppText("cancel");
  const confirm = useAppText(isKept ? "accessibility_remove" : "download");

  const ask = () =>
    showDialog({
      title,
      message,
      cancelable: true,
      buttons: [
        { text: cancel, style: "cancel" },
        {
          text: confirm,
          style: isKept ? "destructive" : "default",
          onPress: () =>
            dispatch(
              isKept ? removeOfflineLanguage({ language }) : addOfflineLanguage({ language }),
            ),
        },
      ],
    });

  return (
    <Pressable
      role="button"
      aria-label={`${language.name}: ${confirm}`}
      testID={`language-download-${language.languageCode}`}
      onPress={ask}
      style={styles.button}
    >
      {({ pressed }) => (
        <DownloadIndicator
          offlineStatus={offlineStatus}
          isSelected={isSelected}
          size={size}
          pressed={pressed}
        />
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minWidth: MIN_PRESSABLE_SIZE,
    minHeight: MIN_PRESSABLE_SIZE,
    alignItems: "center",
    justifyContent: "center",
  },
});
