import { audioCapture } from "#/platform/audioCapture";
import { play } from "#/platform/audioPlayback";
import { loudspeaker } from "#/platform/loudspeaker";
import { voice } from "#/platform/voice/voice";
import { ConversationDevice } from "./ConversationDevice";
import { findNativeAudio, findNativePcmAudio } from "./nativeAudio";
import { PcmStreams } from "./PcmStreams";
import type { ConversationAudio, PcmPlayback } from "./types";

const means = { capture: audioCapture, play, loudspeaker, voice };

export const handsFreeAudio: ConversationAudio =
  findNativeAudio("HandsFreeLiveTranslateAudio") ?? new ConversationDevice(means);
export const linguisticAudio: ConversationAudio =
  findNativeAudio("LinguisticAudio") ?? new ConversationDevice(means);
export const linguisticPcmAudio: PcmPlayback =
  findNativePcmAudio() ?? new PcmStreams(loudspeaker, voice);
