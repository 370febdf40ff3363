import { showDialog } from "#/platform/dialog";
import { network } from "#/platform/network";
import { askFirst, textNow } from "./eventTexts";

async function isInternetMissing(): Promise<boolean> {
  try {
    return (await network.refresh()).isInternetReachable !== true;
  } catch {
    return false;
  }
}

const getMessageKey = async () =>
  (await isInternetMissing()) ? "networkError" : "premiumBuyFailure";

/** What to say when something failed that has no message of its own. */
async function getGeneralAlertMessage(): Promise<{ title: string; body: string }> {
  return { title: textNow("alertTitleImportant"), body: textNow(await getMessageKey()) };
}

/** Ends as soon as the alert is up, not when it is closed. */
export async function alertGeneral(): Promise<void> {
  const { title, body } = await getGeneralAlertMessage();
  showDialog({ title, message: body, cancelable: true });
}

/** The same with a button of its own. Ends when the user has closed it. */
export async function alertGeneralUntilClosed(): Promise<void> {
  const { title, body } = await getGeneralAlertMessage();
  await new Promise<void>((resolve) =>
    showDialog({
      title,
      message: body,
      buttons: [{ text: textNow("ok"), onPress: resolve }],
      cancelable: true,
      onDismiss: resolve,
    }),
  );
}

/** The same, where trying once more may help. Ends with the user's choice. */
export const offerAnotherTry = async (): Promise<boolean> =>
  askFirst({ title: "alertTitleImportant", message: await getMessageKey(), confirm: "tryAgain" });
