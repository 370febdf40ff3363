import { appState } from "#/platform/appState";
import { audioCapture } from "#/platform/audioCapture";
import { showDialog } from "#/platform/dialog";
import { openAppSettings } from "#/platform/links";
import { askFirst, textNow } from "#/texts/eventTexts";
import { ownTextNow } from "#/texts/ownTexts";
import { RecordAudioPermissionState } from "./RecordAudioPermissionState";

const { Granted, Denied } = RecordAudioPermissionState;

/** The system's question covers the app, which comes back a moment after the answer. */
const RETURN_LIMIT_MS = 2000;
let isAsking = false;

/** The app is in the background only because the system's question covers it. */
export const isAskingForMicrophone = (): boolean => isAsking;

/** Says that the microphone can be allowed in the settings, and leads there where the system lets it. */
export async function showMicrophoneNeeded(): Promise<void> {
  const title = "liveTranslate_microphonePermissionNeeded";
  const message = "liveTranslate_grantMicrophonePermissionPrompt";
  if (!openAppSettings) showDialog({ title: textNow(title), message: textNow(message) });
  else if (await askFirst({ title, message, confirm: "liveTranslate_openSettingsText" }))
    await openAppSettings();
}

/** Explains a microphone that is allowed but can't be had. */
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

/** Asks the user where needed, and explains a refusal. Denied also when the user has left the app meanwhile. */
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

/** False when the user has gone on to another app. */
function whenBack(): Promise<boolean> {
  if (isInFront()) return Promise.resolve(true);
  const deadline = Date.now() + RETURN_LIMIT_MS;
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(limit);
      unsubscribe();
      // Android stops timers in the background, so the limit may fire hours late.
      resolve(isInFront() && Date.now() <= deadline);
    };
    const limit = setTimeout(end, RETURN_LIMIT_MS);
    const unsubscribe = appState.subscribe(() => {
      if (isInFront()) end();
    });
  });
}
