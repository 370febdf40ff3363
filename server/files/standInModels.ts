import { modelDescriptions } from "../../src/offline/catalogue/modelDescriptions";
import {
  type StandInTranscriber,
  type StandInTranslator,
  standInModels,
} from "../../src/offline/catalogue/standInModels";
import { standInBytes } from "../../src/platform/inference/standInBytes";
import { knownSentences } from "../knownSentences";
import { otherUtterance, usualUtterances } from "../speech/utterances";

const transcriber = (): StandInTranscriber => ({
  utterances: usualUtterances,
  otherwise: otherUtterance,
});

const translator = (): StandInTranslator => ({ sentences: knownSentences });

/** What the stand-in engine reads from each downloaded model. */
const contents: Partial<Record<keyof typeof standInModels, () => object>> = {
  "parakeet-tdt-v3-litert": transcriber,
  "supertonic-3-litert": () => ({}),
  "small100-int8-litert": translator,
};

/**
 * Keyed by the address in lower case. Unknown addresses aren't stored, so it can't outgrow the
 * list of models.
 */
const made = new Map<string, Buffer>();

/** The file at this address below the models' folder. */
export function standInFile(address: string): Buffer | undefined {
  const wanted = address.toLowerCase();
  const known = made.get(wanted);
  if (known) return known;
  for (const { id, revision } of modelDescriptions) {
    for (const [index, [path, bytes]] of standInModels[id].entries()) {
      if (`${id}/${revision}/${path}`.toLowerCase() !== wanted) continue;
      // Models without an entry get generated bytes for their first file, too.
      const content = index === 0 ? contents[id] : undefined;
      const file = Buffer.from(
        content ? JSON.stringify(content()) : standInBytes(`${id}/${path}`, bytes),
      );
      made.set(wanted, file);
      return file;
    }
  }
  return undefined;
}
