import { foundAppTextMatch, useAppText } from "#/texts/appText";

/** Texts that older servers don't deliver. */
const english = {
  linguisticLab_pinchToZoomHint:
    "Spread two fingers on a bubble to make the text larger. Pinch them together to make it smaller.",
  linguisticLab_speechLanguageUncertain:
    "Language could not be identified. This segment was not translated or spoken.",
  linguisticLab_showTurnSilenceCountdown: "Show turn-silence countdown",
  linguisticLab_turnSilenceCountdownDescription:
    "Show the countdown during pauses before your turn is considered finished.",
  linguisticLab_excludeNoiseFromTurnSilence: "Exclude noise from turn silence",
  linguisticLab_excludeNoiseFromTurnSilenceDescription:
    "Use on-device speech detection so background noise does not reset the turn-silence countdown. Nearby speech may still count. Works online and offline with the included model. Applies to automatic turns in your next session.",
  linguisticLab_showAudioLoadingIndicators: "Show audio loading indicators",
  linguisticLab_audioLoadingIndicatorsDescription:
    "Show audio loading indicators in conversation bubbles.",
  linguisticLab_showSpeakerLabels: "Show speaker labels",
  linguisticLab_speakerLabelsDescription:
    "Show speaker labels and typed-input labels in conversation bubbles.",
} as const;

export function useLabText(key: keyof typeof english): string {
  const text = useAppText(key);
  return foundAppTextMatch(text.trim()) ? text.trim() : english[key];
}
