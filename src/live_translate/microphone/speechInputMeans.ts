import { audioCapture, AudioCaptureError } from "#/platform/audioCapture";
import { showDialog } from "#/platform/dialog";
import { voice } from "#/platform/voice/voice";
import { isOnline } from "#/services/backendClient";
import { textNow } from "#/texts/eventTexts";
import { alertGeneral, offerAnotherTry } from "#/texts/generalAlert";
import { AudioRecorderController } from "./AudioRecorderController";
import { LiveTranscription } from "./LiveTranscription";
import { liveTranscriptionHub } from "./liveTranscriptionHub";
import { showMicrophoneNeeded, showMicrophoneProblem } from "./microphonePermission";
import {
  playStartRecordingSound,
  playStopRecordingSound,
  preloadStartRecordingSound,
} from "./recordingCues";
import type { SpeechInputMeans } from "./SpeechInput";
import { transcribeRecording } from "./transcribeRecording";

/** For screens with a microphone, so that it hears soon after the press. */
export function prepareRecording(): void {
  preloadStartRecordingSound();
  audioCapture.preload();
}

/** Says why a microphone can't be had. */
function tellRefusal(error: unknown): void {
  const reason = error instanceof AudioCaptureError ? error.reason : "failed";
  if (reason === "taken") showMicrophoneProblem("microphoneTaken");
  else if (reason === "noSoundOutput") showMicrophoneProblem(reason);
  else void (reason === "failed" ? alertGeneral() : showMicrophoneNeeded());
}

export const speechInputMeans: SpeechInputMeans = {
  createRecorder: () => new AudioRecorderController(),
  createTranscription: (options) =>
    new LiveTranscription(liveTranscriptionHub, { ...options, transcribeRecording }),
  isOnline,
  playStartCue: playStartRecordingSound,
  isCueHeard: () => voice.getEcho() > 0,
  playStopCue: playStopRecordingSound,
  tellSilence: () =>
    showDialog({
      title: textNow("liveTranslate_speechToTextInitialSilenceErrorTitle"),
      message: textNow("liveTranslate_speechToTextInitialSilenceErrorMessage"),
      cancelable: true,
    }),
  tellRefusal,
  tellFailure: () => void alertGeneral(),
  offerAnotherTry,
};
