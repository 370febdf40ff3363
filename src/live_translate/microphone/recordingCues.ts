import { play } from "#/platform/audioPlayback";
import { wait } from "#/platform/scheduling/wait";
import { startCue } from "#/platform/startCue";
import { voice, type VoiceTurn } from "#/platform/voice/voice";
import startSound from "#/resources/sounds/lt_start_recordingy.mp3";
import stopBadSound from "#/resources/sounds/lt_stop_recording_bady.mp3";
import stopGoodSound from "#/resources/sounds/lt_stop_recording_goody.mp3";

/** Used if the phone's own player doesn't report its end. */
const START_CUE_MS = 300;

const sound = (cue: string | number, turn: VoiceTurn) =>
  void play(cue, turn)
    .catch(() => {
      // The screen says the same.
    })
    .finally(turn.end);

export const preloadStartRecordingSound = () => startCue.preload(startSound);

export function playStartRecordingSound(): void {
  const turn = voice.take();
  if (startCue.play()) void wait(START_CUE_MS).then(turn.end);
  else sound(startSound, turn);
}

export function playStopRecordingSound(kind: "stop-good" | "stop-bad"): void {
  sound(kind === "stop-good" ? stopGoodSound : stopBadSound, voice.take());
}
