/** What is known of the right to use the microphone. */
export enum RecordAudioPermissionState {
  NotAsked,
  Granted,
  Denied,
}
