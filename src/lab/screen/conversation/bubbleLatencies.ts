import type { StageLatencies } from "#/offline/contract/stageOutput";
import type { OfflineTextKey } from "#/offline/texts/offlineEnglish";

type Text = (key: OfflineTextKey, values?: Record<string, string>) => string;

const steps = { asr: "transcription", translation: "translation", tts: "synthesis" } as const;

const perStep = (tell: (step: (typeof steps)[keyof typeof steps]) => string) => ({
  asr: tell(steps.asr),
  translation: tell(steps.translation),
  tts: tell(steps.tts),
});

const milliseconds = (value: number) => `${Math.round(value)} ms`;

/** How long the steps behind a bubble took: the longest of its parts counts. */
export function tellLatencies(latencies: readonly StageLatencies[], text: Text): string {
  const longest = (name: keyof StageLatencies) =>
    Math.max(
      ...latencies
        .map((latency) => latency[name])
        .filter((ms): ms is number => Number.isFinite(ms)),
    );
  const work = perStep((step) => {
    const value = longest(`${step}Ms`);
    if (value === -Infinity) return "—";
    const isFirstUse = latencies.some((latency) => latency[`${step}FirstUse`]);
    const note = isFirstUse ? ` (${text("linguisticLab_firstUse")})` : "";
    return `${milliseconds(value)}${note}`;
  });
  const waited = (step: (typeof steps)[keyof typeof steps]) =>
    Math.max(0, longest(`${step}LoadMs`));
  const hasWaited = Object.values(steps).some((step) => waited(step) >= 1);
  const isSpokenElsewhere = latencies.some(
    ({ runtime, synthesisRuntime }) => synthesisRuntime && synthesisRuntime !== runtime,
  );
  const voices = latencies
    .filter(({ synthesisMs }) => synthesisMs !== undefined)
    .map(({ runtime, synthesisRuntime }) => synthesisRuntime ?? runtime);
  const runtime = latencies.find((latency) => latency.runtime)?.runtime;
  return [
    text("linguisticLab_inferenceValues", work),
    runtime && ` · ${runtime}`,
    hasWaited &&
      `\n${text(
        "linguisticLab_preparationValues",
        perStep((step) => milliseconds(waited(step))),
      )}`,
    isSpokenElsewhere &&
      ` · ${text("linguisticLab_synthesisRuntime", { runtime: [...new Set(voices)].join("/") })}`,
  ]
    .filter(Boolean)
    .join("");
}
