import { Pressable, StyleSheet } from "react-native";
import { DownloadIndicator } from "#/content/offline/DownloadIndicator";
import { addOfflineLanguage, removeOfflineLanguage } from "#/content/soundSections";
import { useLanguageOfflineStatus } from "#/content/offline/useLanguageOfflineStatus";
import { useAppDispatch } from "#/state/storeAccess";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import type { Language } from "#/services/records";
import { useAppText } from "#/texts/appText";
import { askFirst } from "#/texts/eventTexts";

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
  const confirm = isKept ? "accessibility_remove" : "download";
  const whatItDoes = useAppText(confirm);

  const ask = async () => {
    const isMeant = await askFirst(
      isKept
        ? {
            title: "offline_removeOfflineLanguageWarningTitle",
            message: "offline_removeOfflineLanguageWarningMessage",
            confirm,
            isDestructive: true,
          }
        : {
            title: "offline_addOfflineLanguageWarningTitle",
            message: "offline_addOfflineLanguageWarningMessage",
            confirm,
          },
    );
    if (isMeant)
      dispatch(isKept ? removeOfflineLanguage({ language }) : addOfflineLanguage({ language }));
  };

  return (
    <Pressable
      role="button"
      aria-label={`${language.name}: ${whatItDoes}`}
      testID={`language-download-${language.languageCode}`}
      onPress={() => void ask()}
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
