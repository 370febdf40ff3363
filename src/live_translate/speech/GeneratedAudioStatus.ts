/** "generatingAudio": speech was asked for, nothing can be heard yet. */
export type GeneratedAudioStatus = "idle" | "generatingAudio" | "playingAudio";
