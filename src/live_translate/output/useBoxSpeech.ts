import type { Culture, Language } from "#/services/records";
import type { TextPlayer } from "../speech/GeneratedAudioPlayer";
import { getTextToSpeechDialect } from "../speech/machineVoice";
import { useGeneratedSpeech } from "../speech/useGeneratedSpeech";

/** Gives the player for a box's text. `onHeard` is called when playback starts. */
export type GetBoxSpeech = (onHeard: () => void) => TextPlayer;

/** One speech player for all boxes: playing one text stops the others. */
export function useBoxSpeech() {
  const getPlayer = useGeneratedSpeech();
  return (
    /** Identifies the box: a role, or another name. */
    playbackId: string,
    text: string | undefined,
    language: Language | undefined,
    dialect: Culture | undefined,
  ): GetBoxSpeech | undefined => {
    const cultureCode = getTextToSpeechDialect(language, dialect);
    const spoken = text?.trim();
    if (!cultureCode || !spoken) return undefined;
    return (onPlaybackStart) =>
      getPlayer({ playbackId, text: spoken, cultureCode, onPlaybackStart });
  };
}
