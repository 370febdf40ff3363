import type { Culture, Language } from "#/services/records";
import type { TextPlayer } from "../speech/GeneratedAudioPlayer";
import { getTextToSpeechDialect } from "../speech/machineVoice";
import { useGeneratedSpeech } from "../speech/useGeneratedSpeech";

/** Gives the machine's voice for the text of a box, which wants to know when it is heard. */
export type GetBoxSpeech = (onHeard: () => void) => TextPlayer;

/** One machine voice for all boxes: what it says for one ends what it says for the others. */
export function useBoxSpeech() {
  const getPlayer = useGeneratedSpeech();
  return (
    /** Of the box: a role, or a name of its own. */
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
