// react-native-audio-api: its JavaScript runs unchanged, and this replaces its Kotlin, Swift and C++.
import { readdirSync, readFileSync } from "node:fs";
import path from "node:path";
import { AudioBufferHalf } from "../sound/AudioBufferHalf";
import { AudioContextHalf } from "../sound/AudioContextHalf";
import { AudioRecorderHalf } from "../sound/AudioRecorderHalf";
import { EventHandlers, onThread } from "../sound/audioThread";
import { decode, decodeFile } from "../sound/decode";
import { microphone } from "../sound/microphone";
import { outputDevice } from "../sound/OutputDevice";
import { appProcess, reactModule } from "../machine/modules";
import { folders, isIos, kept } from "../machine/phone";
import { setAppState } from "./reactNative";

const DECODING_MS = 10;
const QUESTION_MS = 30;
const project = path.join(__dirname, "../..");

/** The app's audio session, as the system sees it. */
export const soundSession = kept("soundSession", () => ({
  /** Android: the audio focus that the app has requested. */
  focus: undefined as string | undefined,
  isActive: false,
  /** An alarm or another app plays. Only apps that listen for it are told. */
  interrupt: () => {},
  /** A phone call, which takes microphone and loudspeaker until it is over. */
  ring: () => {
    outputDevice.isTaken = true;
    soundSession.interrupt();
  },
}));

/** iOS asks once, Android again after the first refusal. The question covers the app, on Android always. */
async function askForMicrophone(): Promise<string> {
  if (isIos && microphone.permission !== "Undetermined") return microphone.permission;
  setAppState(isIos ? "inactive" : "background");
  await onThread(QUESTION_MS, () => {});
  if (microphone.permission !== "Granted" && microphone.refusals < (isIos ? 1 : 2)) {
    microphone.permission = microphone.answer;
    if (microphone.answer === "Denied") microphone.refusals += 1;
  }
  setAppState("active");
  return microphone.permission;
}

if (!isIos)
  reactModule("PermissionsAndroid", () => ({
    requestPermission: async () => {
      if (microphone.permission === "Granted") return "granted";
      const answer = await askForMicrophone();
      if (answer === "Granted") return "granted";
      return microphone.refusals < 2 ? "denied" : "never_ask_again";
    },
  }));

/** The path of the app's own sounds in a release. */
function findBundled(file: string): string {
  if (file.startsWith(folders.bundle))
    return path.join(project, file.slice(`${folders.bundle}/assets`.length));
  const folder = path.join(project, "src/resources/sounds");
  const name = readdirSync(folder).find(
    (sound) => file === `src_resources_sounds_${path.parse(sound).name}`,
  );
  return path.join(folder, name ?? file);
}

function install(): boolean {
  const events = new EventHandlers();
  soundSession.interrupt = () => {
    // On Android the app has to stop its sound itself.
    if (isIos) {
      outputDevice.interrupt();
      soundSession.isActive = false;
    }
    if (soundSession.focus)
      events.broadcast("interruption", { type: "began", shouldResume: false });
  };
  Object.assign(globalThis, {
    createAudioContext: (rate: number) => new AudioContextHalf(rate, events),
    createOfflineAudioContext: () => {
      throw new Error("No journey renders sound offline yet.");
    },
    createAudioRecorder: () => new AudioRecorderHalf(events),
    createAudioBuffer: (channels: number, length: number, rate: number) =>
      new AudioBufferHalf(channels, length, rate),
    createAudioDecoder: () => ({
      decodeWithMemoryBlock: ({ buffer }: Uint8Array<ArrayBuffer>, rate: number) =>
        onThread(DECODING_MS, () => decode(Buffer.from(buffer), rate)),
      decodeWithFilePath: (file: string, rate: number) =>
        onThread(DECODING_MS, () => decodeFile(findBundled(file), rate)),
    }),
    createAudioFileUtils: () => ({}),
    isRecordingOngoing: () => microphone.recorder !== undefined,
    AudioEventEmitter: events.emitter,
  });
  appProcess().onEnd(() => {
    microphone.recorder = undefined;
    soundSession.focus = undefined;
  });
  return true;
}

reactModule("AudioAPIModule", () => ({
  install,
  getDevicePreferredSampleRate: () => 48_000,
  isFfmpegEnabled: () => true,
  setAudioSessionActivity: async (isActive: boolean) => {
    // An active session isn't requested again.
    if (isActive && !soundSession.isActive && outputDevice.isRefused)
      throw new Error("Failed to set audio session active state");
    soundSession.isActive = isActive;
  },
  getDevicesInfo: async () => ({
    currentInputs: [{ category: microphone.isWireless ? "BluetoothHFP" : "MicrophoneBuiltIn" }],
  }),
  setAudioSessionOptions: () => {},
  observeAudioInterruptions: (focus: string, isObserved: boolean) => {
    soundSession.focus = isObserved ? focus : undefined;
  },
  checkRecordingPermissions: async () => microphone.permission,
  requestRecordingPermissions: askForMicrophone,
  readAndroidReleaseAssetBytesAsBase64: async (name: string) =>
    readFileSync(findBundled(name)).toString("base64"),
}));
