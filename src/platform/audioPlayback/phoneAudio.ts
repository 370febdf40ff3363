import * as audio from "react-native-audio-api";
import type { decodeAudioData as decodePhoneAudio } from "react-native-audio-api/lib/typescript/core/AudioDecoder";
import type PhoneContext from "react-native-audio-api/lib/typescript/core/AudioContext";
import type PhoneRecorder from "react-native-audio-api/lib/typescript/core/AudioRecorder";
import type PhoneManager from "react-native-audio-api/lib/typescript/system/AudioManager";

// The web type check also covers the phones' code, but sees only the package's browser types.
export const { AudioContext, AudioManager, AudioRecorder, decodeAudioData } = audio as unknown as {
  AudioContext: typeof PhoneContext;
  AudioManager: typeof PhoneManager;
  AudioRecorder: typeof PhoneRecorder;
  decodeAudioData: typeof decodePhoneAudio;
};
