import { selectCurrentOrganization } from "#/organization/accountSection";
import type { Culture, Language } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import type { GeneratedAudioControl } from "../box/BoxPlayback";
import { getTextToSpeechDialect } from "../speech/machineVoice";
import { useStreamingGeneratedAudioPlayback } from "../speech/useStreamingGeneratedAudioPlayback";

/** One machine voice for both boxes: what it says for one ends what it says for the other. */
export function useBoxSpeech() {
  const { activePlaybackId, status, stop, toggle } = useStreamingGeneratedAudioPlayback();
  const organizationId = useAppSelector(selectCurrentOrganization)?.id;

  const getControl = (
    /** Of the box: a role, or a name of its own. */
    playbackId: string,
    text: string | undefined,
    language: Language | undefined,
    dialect: Culture | undefined,
  ): GeneratedAudioControl | undefined => {
    const cultureCode = getTextToSpeechDialect(language, dialect);
    const spoken = text?.trim();
    if (!cultureCode || !spoken) return undefined;
    return {
      status: activePlaybackId === playbackId ? status : "idle",
      stop: () => void stop(),
      onPress: (onPlaybackStart) =>
        void toggle({
          playbackId,
          requestKey: `${organizationId ?? "none"}:${cultureCode}:${spoken}`,
          text: spoken,
          cultureCode,
          organizationId,
          onPlaybackStart,
        }),
    };
  };
  return { activePlaybackId, status, stop, getControl };
}
