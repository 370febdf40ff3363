import { showDialog } from "#/platform/dialog";
import { NoSoundOutputError } from "#/platform/loudspeaker/NoSoundOutputError";
import { network } from "#/platform/network";
import { clock, orNothingAfter } from "#/platform/scheduling/clock";
import { askFirst, textNow } from "./eventTexts";
import { ownTextNow } from "./ownTexts";

/** The check takes seconds without a network. Mostly it has already run while the failed request was waiting. */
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

/** The texts for a failure without a message of its own. */
async function getGeneralAlertMessage(error?: unknown): Promise<{ title: string; body: string }> {
  const isSilent = error instanceof NoSoundOutputError;
  const body = isSilent ? ownTextNow("noSoundOutput") : textNow(await getMessageKey());
  return { title: textNow("alertTitleImportant"), body };
}

/** Resolves when the alert is shown, not when it is closed. */
export async function alertGeneral(error?: unknown): Promise<void> {
  const { title, body } = await getGeneralAlertMessage(error);
  showDialog({ title, message: body, cancelable: true });
}

/** The same, but resolves when the user has closed the alert. */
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

/** The same with a button to try again. Resolves with the user's choice. */
export const offerAnotherTry = async (): Promise<boolean> =>
  askFirst({ title: "alertTitleImportant", message: await getMessageKey(), confirm: "tryAgain" });
