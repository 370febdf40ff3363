import { audioCapture } from "#/platform/audioCapture";
import { showDialog } from "#/platform/dialog";
import { openAppSettings } from "#/platform/links";
import { textNow } from "#/texts/eventTexts";
import { RecordAudioPermissionState } from "./RecordAudioPermissionState";

const { Granted, Denied } = RecordAudioPermissionState;

/** Says where the microphone can be allowed, once the system no longer asks. */
export function showMicrophoneNeeded(): void {
  showDialog({
    title: textNow("liveTranslate_microphonePermissionNeeded"),
    message: textNow("liveTranslate_grantMicrophonePermissionPrompt"),
    buttons: openAppSettings
      ? [
          { text: textNow("cancel"), style: "cancel" },
          { text: textNow("liveTranslate_openSettingsText"), onPress: openAppSettings },
        ]
      : undefined,
    cancelable: true,
  });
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
  if (answer !== "undetermined") showMicrophoneNeeded();
  return Denied;
}
