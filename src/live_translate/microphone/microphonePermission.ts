import { appState } from "#/platform/appState";
import { audioCapture } from "#/platform/audioCapture";
import { showDialog } from "#/platform/dialog";
import { openAppSettings } from "#/platform/links";
import { askFirst, textNow } from "#/texts/eventTexts";
import { ownTextNow } from "#/texts/ownTexts";
import { RecordAudioPermissionState } from "./RecordAudioPermissionState";

const { Granted, Denied } = RecordAudioPermissionState;

/** The system's question covers the app, which may be back a moment after the answer. */
const RETURN_LIMIT_MS = 2000;
let isAsking = false;

/** Whoever answers the system's question hasn't left the app that it covers. */
export const isAskingForMicrophone = (): boolean => isAsking;

/** Says that the microphone can be allowed in the settings, and leads there where the system lets it. */
export async function showMicrophoneNeeded(): Promise<void> {
  const title = "liveTranslate_microphonePermissionNeeded";
  const message = "liveTranslate_grantMicrophonePermissionPrompt";
  if (!openAppSettings) showDialog({ title: textNow(title), message: textNow(message) });
  else if (await askFirst({ title, message, confirm: "liveTranslate_openSettingsText" }))
    await openAppSettings();
}

/** Says why nobody can be heard, where it isn't for want of a permission. */
export const showMicrophoneProblem = (problem: "microphoneTaken" | "noSoundOutput"): void =>
  showDialog({
    title: textNow("alertTitleImportant"),
    message: ownTextNow(problem),
    cancelable: true,
  });

/** Never asks the user. */
export async function checkMicrophonePermission(): Promise<RecordAudioPermissionState> {
  const state = await audioCapture.permission().catch(() => "denied");
  return state === "granted" ? Granted : Denied;
}

/** Asks the user where needed, and explains a refusal. Nobody is listened to in an app that was put aside. */
export async function requestMicrophonePermission(): Promise<RecordAudioPermissionState> {
  if ((await checkMicrophonePermission()) === Granted) return isInFront() ? Granted : Denied;
  isAsking = true;
  const answer = await audioCapture.requestPermission().catch(() => "denied");
  const isBack = await whenBack();
  isAsking = false;
  if (answer === "granted") return isBack ? Granted : Denied;
  if (answer !== "undetermined") void showMicrophoneNeeded();
  return Denied;
}

const isInFront = () => appState.current() === "active";

/** Gives false for who has gone on to something else. */
function whenBack(): Promise<boolean> {
  if (isInFront()) return Promise.resolve(true);
  const deadline = Date.now() + RETURN_LIMIT_MS;
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(limit);
      unsubscribe();
      // An Android's timers rest meanwhile, also for hours.
      resolve(isInFront() && Date.now() <= deadline);
    };
    const limit = setTimeout(end, RETURN_LIMIT_MS);
    const unsubscribe = appState.subscribe(() => {
      if (isInFront()) end();
    });
  });
}
