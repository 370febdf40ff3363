import { randomId } from "#/platform/crypto";
import { files } from "#/platform/files";
import { target } from "#/platform/target";
import type { KeptSounds } from "./types";

const folder = `${target === "ios" ? files.temporaryFolder : files.cacheFolder}/lmr-speech`;

export const keptSounds = {
  keep: async (sound, kind = "mp3") => {
    const path = `${folder}/${randomId()}.${kind}`;
    await files.write(path, sound);
    return path;
  },
  remove: (source) => files.remove(source),
  clear: () => files.remove(folder),
} satisfies KeptSounds;
