import { files } from "#/platform/files";
import { target } from "#/platform/target";

const parent = target === "ios" ? files.temporaryFolder : files.cacheFolder;
export const recordingsFolder = `${parent}/lmr-recordings`;

/** Where earlier versions left what was said. */
const oldRecordings = ["lmr-transcription.wav", ...(target === "android" ? ["temp.pcm"] : [])];

let preparation: Promise<void> | undefined;

async function prepare() {
  for (const name of oldRecordings) await files.remove(`${files.documentsFolder}/${name}`);
  await files.remove(recordingsFolder);
  await files.makeFolder(recordingsFolder);
}

/** Removes what earlier runs recorded, once per process; after a failure the next call tries again. */
export function prepareAudioRecordingStorage(): Promise<void> {
  preparation ??= prepare().catch((error: unknown) => {
    preparation = undefined;
    throw error;
  });
  return preparation;
}
