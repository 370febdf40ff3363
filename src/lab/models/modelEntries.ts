import type { OfflineAdapterIds } from "#/offline/catalogue/adapterIds";
import type { OfflineModel } from "#/offline/catalogue/offlineModel";
import type { OfflineTextKey } from "#/offline/texts/offlineEnglish";

/** What models are for, in the order in which they work. */
const slots = [
  "voiceActivityDetector",
  "diarizer",
  "transcriber",
  "translator",
  "synthesizer",
] as const;

interface ModelEntry {
  /** Missing where nothing serves the slot yet. */
  model?: OfflineModel;
  titleKey?: OfflineTextKey;
}

/** The catalogue's models by what they are for; those of no use yet come last. */
export function modelEntries(
  catalogue: readonly OfflineModel[],
  adapterIds: OfflineAdapterIds,
  modelsFor: (adapterId: string) => readonly string[],
): ModelEntry[] {
  const modelsOf = (slot: (typeof slots)[number]) => {
    const adapterId = adapterIds[slot];
    const ids = adapterId ? modelsFor(adapterId) : [];
    return catalogue.filter(({ id }) => ids.includes(id));
  };
  const placed = new Set<OfflineModel>();
  const entries = slots.flatMap((slot): ModelEntry[] => {
    const titleKey = `offline_${slot}` as const;
    if (!adapterIds[slot]) return [{ titleKey }];
    return modelsOf(slot)
      .filter((model) => !placed.has(model) && placed.add(model))
      .map((model) => ({ model, titleKey }));
  });
  return [
    ...entries,
    ...catalogue.filter((model) => !placed.has(model)).map((model) => ({ model })),
  ];
}
