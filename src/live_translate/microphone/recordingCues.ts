import { play } from "#/platform/audioPlayback";
import { startCue } from "#/platform/startCue";
import startSound from "#/resources/sounds/lt_start_recordingy.mp3";
import stopBadSound from "#/resources/sounds/lt_stop_recording_bady.mp3";
import stopGoodSound from "#/resources/sounds/lt_stop_recording_goody.mp3";

export const preloadStartRecordingSound = () => startCue.preload(startSound);

export function playStartRecordingSound(): void {
  if (!startCue.play()) play(startSound);
}

export function playStopRecordingSound(kind: "stop-good" | "stop-bad"): void {
  play(kind === "stop-good" ? stopGoodSound : stopBadSound);
}
