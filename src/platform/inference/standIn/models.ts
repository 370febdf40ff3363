import type { liteRTAdapterIds } from "#/offline/catalogue/adapterIds";
import type { StandInTranscriber, StandInTranslator } from "#/offline/catalogue/standInModels";
import { files } from "#/platform/files";
import { standInBytes } from "../standInBytes";
import { recognizer } from "./recognizer";
import { Sentences } from "./Sentences";
import { speak } from "./speak";
import type { StandInModel } from "./StandInModel";
import { voiceDetector } from "./voiceDetector";

interface ModelOptions {
  languages?: string[];
}

interface Kind {
  /** "described": the first file is a JSON text that the model works by. */
  files: "none" | "filled" | "described";
  /**
   * `description` is undefined unless `files` is "described".
   */
  make(description: unknown, options: ModelOptions): StandInModel;
}

/** Enough to detect a damaged file without reading 12 MB. */
const CHECKED_BYTES = 65_536;

/** Shared, so that the language detector, which has no file, knows the translator's texts. */
const sentences = new Sentences();

const kinds: Record<(typeof liteRTAdapterIds)[keyof typeof liteRTAdapterIds], Kind> = {
  "silero-vad-litert-6.2.3": { files: "filled", make: voiceDetector },
  "parakeet-tdt-v3-litert": {
    files: "described",
    make: (description, { languages = [] }) => {
      const heard = description as StandInTranscriber;
      // Each text becomes a sentence known in one language only. That is enough to detect its
      // language, but this entry gives no translation into another.
      for (const [language, texts] of Object.entries(heard.utterances))
        sentences.learn(texts.map((text) => ({ [language]: [text] })));
      return recognizer(heard, languages);
    },
  },
  "mlkit-language-id-v1": { files: "none", make: () => ({ detect: sentences.detect }) },
  "small100-int8-litert": {
    files: "described",
    make: (description) => {
      sentences.learn((description as StandInTranslator).sentences);
      return { prepare: () => null, translate: sentences.translate };
    },
  },
  "supertonic-3-litert": { files: "described", make: () => ({ synthesize: speak }) },
};

/** Fails as a real model would when a file is missing or damaged. */
export async function loadModel(
  adapterId: string,
  modelFiles: Record<string, string>,
  options: ModelOptions,
  isWanted: () => boolean,
): Promise<StandInModel> {
  const kind = kinds[adapterId as keyof typeof kinds];
  if (!kind) throw new Error("offline_modelIncompatible");
  const own = Object.entries(modelFiles).filter(([key]) => key.startsWith(`${adapterId}/`));
  try {
    if (kind.files !== "none" && own.length === 0) throw new Error("A model's files are missing");
    // `shift` also removes the description from `own`, so the loop below sees only files with
    // predictable bytes.
    const described = kind.files === "described" ? own.shift() : undefined;
    const description: unknown = described && JSON.parse(await files.readText(described[1]));
    for (const [key, path] of own) {
      // Asked again before each file, since a cancel can arrive while the previous one is being
      // read.
      if (!isWanted()) throw new Error("The model is no longer wanted");
      await checkFile(key, path);
    }
    return kind.make(description, options);
  } catch {
    throw new Error("offline_modelLoadFailed");
  }
}

async function checkFile(key: string, path: string): Promise<void> {
  const bytes = await files.read(path, { start: 0, end: CHECKED_BYTES });
  // Generated to the length that was really read: a file of 5000 bytes is compared with the first
  // 5000 bytes for its key.
  const expected = standInBytes(key, bytes.length);
  // An empty file has no byte that could differ, so it needs a test of its own.
  if (bytes.length === 0 || bytes.some((byte, at) => byte !== expected[at]))
    throw new Error("A model's file is damaged");
}
