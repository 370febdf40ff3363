// react-native-audio-api: its own JavaScript runs, on what its Kotlin, Swift and C++ put in its place.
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

/** What the system knows of the app's use of sound. */
export const soundSession = kept("soundSession", () => ({
  /** Android: what the app has asked other apps for. */
  focus: undefined as string | undefined,
  isActive: false,
  /** An alarm, or another app that plays. Told to whoever has asked for that. */
  interrupt: () => {},
  /** A call, which keeps microphone and loudspeaker until it is over. */
  ring: () => {
    outputDevice.isTaken = true;
    soundSession.interrupt();
  },
}));

/** An iPhone asks once, an Android again after the first refusal. The question covers the app, on Android in any case. */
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

/** Where a release has the app's own sounds. */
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
    // Android leaves it to the app to fall silent.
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
    // What is active already isn't asked for again.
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
