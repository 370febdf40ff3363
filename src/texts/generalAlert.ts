import { showDialog } from "#/platform/dialog";
import { NoSoundOutputError } from "#/platform/loudspeaker/NoSoundOutputError";
import { network } from "#/platform/network";
import { clock, orNothingAfter } from "#/platform/scheduling/clock";
import { askFirst, textNow } from "./eventTexts";
import { ownTextNow } from "./ownTexts";

/** Without a network the answer takes seconds, and was asked for while the failed request was still waiting. */
const LONGEST_LOOK_MS = 500;

async function isInternetMissing(): Promise<boolean> {
  try {
    const state = await orNothingAfter(clock, LONGEST_LOOK_MS, network.refresh());
    return (state ?? network.current()).isInternetReachable !== true;
  } catch {
    return false;
  }
}

const getMessageKey = async () =>
  (await isInternetMissing()) ? "networkError" : "premiumBuyFailure";

/** What to say when something failed that has no message of its own. */
async function getGeneralAlertMessage(error?: unknown): Promise<{ title: string; body: string }> {
  const isSilent = error instanceof NoSoundOutputError;
  const body = isSilent ? ownTextNow("noSoundOutput") : textNow(await getMessageKey());
  return { title: textNow("alertTitleImportant"), body };
}

/** Ends as soon as the alert is up, not when it is closed. */
export async function alertGeneral(error?: unknown): Promise<void> {
  const { title, body } = await getGeneralAlertMessage(error);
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
