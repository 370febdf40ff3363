import { File } from "expo-file-system";
import { randomId } from "#/platform/crypto";
import { files } from "#/platform/files";
import { target } from "#/platform/target";
import { unlessAborted } from "../scheduling/aborting";
import type { KeptSounds } from "./types";

const folder = `${target === "ios" ? files.temporaryFolder : files.cacheFolder}/lmr-speech`;

export const keptSounds = {
  keep: async (sound, kind = "mp3") => {
    const path = `${folder}/${randomId()}.${kind}`;
    await files.write(path, sound);
    return path;
  },
  fetch: async (address, signal) => {
    const path = `${folder}/${randomId()}`;
    // The only transfer that bypasses the system's cache: `fetch` would add the time to the address.
    const options = { signal, sessionType: "foreground" } as const;
    const task = File.createDownloadTask(address, new File(`file://${path}`), options);
    try {
      // On Android an aborted download may never settle.
      await unlessAborted(task.downloadAsync(), [signal]);
      return await files.read(path);
    } finally {
      await files.remove(path);
    }
  },
  remove: (source) => files.remove(source),
  clear: () => files.remove(folder),
} satisfies KeptSounds;
