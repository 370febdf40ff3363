import { addSnackbarMessage } from "#/state/snackbarSection";
import { getStore } from "#/state/storeHandle";
import { showDialog } from "#/platform/dialog";
import { type AppTextOptions, fillPlaceholders, foundAppTextMatch, getAppText } from "./appText";
import type { AppTextKey } from "./AppTextKey";

type Values = Record<string, string | number>;

/** The current text of a key, for dialogs, notices and copied texts. Views use `useAppText`. */
export function textNow(key: AppTextKey, values?: Values, options?: AppTextOptions): string {
  const { entities, settings } = getStore().getState();
  const text = getAppText(entities.appTexts, settings.userLocale, key, options);
  return values ? fillPlaceholders(text, values) : text;
}

/** Shows a notice. Does nothing if the text is missing. */
export function showNotice(key: AppTextKey, values?: Values, options?: AppTextOptions): void {
  const message = textNow(key, values, { useDefaultLanguageFallback: true, ...options });
  if (foundAppTextMatch(message)) getStore().dispatch(addSnackbarMessage({ message }));
}

interface Question {
  title: AppTextKey;
  message?: AppTextKey;
  values?: Values;
  /** The text of the confirming button. */
  confirm: AppTextKey;
  isDestructive?: boolean;
}

/** Asks for a confirmation. Closing the dialog without a button counts as no. */
export function askFirst(question: Question): Promise<boolean> {
  const { title, message, values, confirm, isDestructive = false } = question;
  return new Promise((resolve) =>
    showDialog({
      title: textNow(title, values),
      message: message && textNow(message, values),
      buttons: [
        { text: textNow("cancel"), style: "cancel", onPress: () => resolve(false) },
        {
          text: textNow(confirm),
          style: isDestructive ? "destructive" : "default",
          onPress: () => resolve(true),
        },
      ],
      cancelable: true,
      onDismiss: () => resolve(false),
    }),
  );
}
