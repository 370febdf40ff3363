import { liteRTModelIds } from "./adapterIds";
import type { OfflineModel } from "./offlineModel";

/** All that is known of the models but their files, which differ between releases and local builds. */
export const modelDescriptions = [
  {
    id: liteRTModelIds.voiceActivityDetector,
    name: "Silero VAD 6.2.1 LiteRT",
    revision: "1bc559aed9e5eb942755788b04fd8f31514ad301",
    bundled: true,
    capability: "voiceActivityDetector",
    workflows: ["speech-input"],
    languages: [],
  },
  {
    id: liteRTModelIds.transcriber,
    name: "Parakeet TDT 0.6B v3 LiteRT (INT8 encoder)",
    revision: "8df1890be73d0d9e2ef1bdf0723063b88451940b",
    bundled: false,
    capability: "transcriber",
    workflows: ["speech-input"],
    languages: codes("bg cs da de el en es et fi fr hr hu it lt lv mt nl pl pt ro ru sk sl sv uk"),
  },
  {
    id: liteRTModelIds.synthesizer,
    name: "Supertonic 3 LiteRT FP16",
    revision: "5bca7922d0fe6dc4f0bcf523b222c6ae78308e5a",
    bundled: false,
    capability: "synthesizer",
    workflows: ["speech-output"],
    languages: codes(
      "en ko ja ar bg cs da de el es et fi fr hi hr hu id it lt lv nl pl pt ro ru sk sl sv tr uk vi",
    ),
  },
  {
    id: liteRTModelIds.translator,
    name: "SMaLL-100 INT8 LiteRT",
    revision: "litert-v1",
    bundled: false,
    capability: "translator",
    workflows: ["translation"],
    languages: codes(
      "af am ar ast az ba be bg bn br bs ca ceb cs cy da de el en es et fa ff fi fr fy ga gd gl gu " +
        "ha he hi hr ht hu hy id ig ilo is it ja jv ka kk km kn ko lb lg ln lo lt lv mg mk ml mn mr " +
        "ms my ne nl no ns oc or pa pl ps pt ro ru sd si sk sl so sq sr ss su sv sw ta th tl tn tr " +
        "uk ur uz vi wo xh yi yo zh zu",
    ),
  },
] as const satisfies readonly Omit<OfflineModel, "artifacts" | "source">[];

function codes(list: string): string[] {
  return list.split(" ");
}
