import { getStore } from "#/state/storeHandle";
import { showDialog } from "#/platform/dialog";
import { network } from "#/platform/network";
import { getAppText } from "./appText";
import type { AppTextKey } from "./AppTextKey";

/** A stored text, or the given wording when there is hardly any. */
function textOr(key: AppTextKey, fallback: string, longerThan: number): string {
  const { entities, settings } = getStore().getState();
  const text = getAppText(entities.appTexts, settings.userLocale, key);
  return text.length > longerThan ? text : fallback;
}

async function isInternetMissing(): Promise<boolean> {
  try {
    return (await network.refresh()).isInternetReachable !== true;
  } catch {
    return false;
  }
}

/** What to say when something failed that has no message of its own. */
export async function getGeneralAlertMessage(): Promise<{ title: string; body: string }> {
  const body = (await isInternetMissing())
    ? textOr("networkError", "Network failure, verify your internet connection and try again.", 2)
    : textOr("premiumBuyFailure", "Something unexpected went wrong, try restarting the app.", 2);
  return { title: textOr("alertTitleImportant", "Important", 2), body };
}

/** Ends as soon as the alert is up, not when it is closed. */
export async function alertGeneral(): Promise<void> {
  const { title, body } = await getGeneralAlertMessage();
  showDialog({ title, message: body, cancelable: true });
}

/** The same with a button of its own. Ends when the user has closed it. */
export async function alertGeneralUntilClosed(): Promise<void> {
  const { title, body } = await getGeneralAlertMessage();
  const text = textOr("ok", "OK", 1);
  await new Promise<void>((resolve) =>
    showDialog({
      title,
      message: body,
      buttons: [{ text, onPress: resolve }],
      cancelable: true,
      onDismiss: resolve,
    }),
  );
}
