import { describe, expect, it } from "vitest";
import type { PhraseTranslation, Playlist } from "#/services/records";
import { type DownloadTargetInput, getDownloadTargetLabels } from "./downloadTargets";

const phrase = (id: number, change: Partial<PhraseTranslation> = {}) =>
  ({ id, variants: [{ soundChecksum: `${id}` }], ...change }) as PhraseTranslation;
const playlist = (...labels: number[]) => ({ labels }) as Playlist;

const phrases = [
  phrase(1),
  phrase(2, { replies: [8, 9, 3] }),
  phrase(3),
  phrase(4, { packages: ["dental"] }),
  phrase(7),
  phrase(8, { replies: [1] }),
  phrase(9, { packages: ["dental"] }),
];
const understand = (labelId: number) => ({ doYouUnderstand: { labelId } }) as never;

describe("the phrases kept of an offline language", () => {
  it.each<[string, Partial<DownloadTargetInput>, number[]]>([
    ["all in the packages", { onlyDownloadPlaylistSounds: false }, [1, 2, 3, 7, 8]],
    [
      "those of playlists, each once, then their replies",
      { devicePlaylists: [playlist(3, 2)], clinicPlaylists: [playlist(2, 4, 99)] },
      [3, 2, 8],
    ],
    ["those of starred content", { starredContentGroupLabelIds: [7] }, [7]],
    ["the question whether the patient understood", { appTexts: { "en-US": understand(7) } }, [7]],
    ["nothing chosen", {}, []],
    ["phrases not known", { onlyDownloadPlaylistSounds: false, translations: {} }, []],
  ])("%s", (_case, input, expected) => {
    const labels = getDownloadTargetLabels({
      languageCode: "es-ES",
      translations: { "es-ES": phrases },
      appTexts: {},
      devicePlaylists: [],
      clinicPlaylists: [],
      onlyDownloadPlaylistSounds: true,
      effectivePackageKeys: ["md"],
      ...input,
    });
    expect(labels.map(({ id }) => id)).toEqual(expected);
  });
});
