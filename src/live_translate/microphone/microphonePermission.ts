import { audioCapture } from "#/platform/audioCapture";
import { showDialog } from "#/platform/dialog";
import { openAppSettings } from "#/platform/links";
import { askFirst, textNow } from "#/texts/eventTexts";
import { RecordAudioPermissionState } from "./RecordAudioPermissionState";

const { Granted, Denied } = RecordAudioPermissionState;

/** Says that the microphone can be allowed in the settings, and leads there where the system lets it. */
export async function showMicrophoneNeeded(): Promise<void> {
  const title = "liveTranslate_microphonePermissionNeeded";
  const message = "liveTranslate_grantMicrophonePermissionPrompt";
  if (!openAppSettings) showDialog({ title: textNow(title), message: textNow(message) });
  else if (await askFirst({ title, message, confirm: "liveTranslate_openSettingsText" }))
    await openAppSettings();
}

/** Never asks the user. */
export async function checkMicrophonePermission(): Promise<RecordAudioPermissionState> {
  const state = await audioCapture.permission().catch(() => "denied");
  return state === "granted" ? Granted : Denied;
}

/** Asks the user where needed, and explains a refusal. */
export async function requestMicrophonePermission(): Promise<RecordAudioPermissionState> {
  if ((await checkMicrophonePermission()) === Granted) return Granted;
  const answer = await audioCapture.requestPermission().catch(() => "denied");
  if (answer === "granted") return Granted;
  // A question closed without an answer may be asked again.
  if (answer !== "undetermined") void showMicrophoneNeeded();
  return Denied;
}
