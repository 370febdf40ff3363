import { ReadAhead } from "./ReadAhead";
import type { Play, PrepareToPlay } from "./types";

const isPath = (source: string | number): source is string =>
  typeof source === "string" && source.startsWith("/") && !source.startsWith("//");

const readAhead = new ReadAhead(async (path) => {
  const { files } = await import("#/platform/files");
  return new Blob([await files.read(path)]);
});
export const prepareToPlay = readAhead.prepare satisfies PrepareToPlay;

/** An address that the browser can play, and the way to let go of it. */
async function addressOf(
  source: string | number,
): Promise<{ address: string; release: () => void }> {
  if (isPath(source)) {
    // Sounds of the app itself lie on the server, at paths that look the same.
    const sound = await readAhead.take(source).catch(() => undefined);
    if (sound) {
      const address = URL.createObjectURL(sound);
      return { address, release: () => URL.revokeObjectURL(address) };
    }
  }
  if (typeof source === "string") return { address: source, release: () => {} };
  const { Asset } = await import("expo-asset");
  return { address: Asset.fromModule(source).uri, release: () => {} };
}

export const play = ((source, { speed = 1, onStarted, onEnded, onError } = {}) => {
  const player = new Audio();
  let rate = speed || 1;
  let over = false;
  let release = () => {};

  function end(tell?: () => void): void {
    if (over) return;
    over = true;
    player.pause();
    player.removeAttribute("src");
    player.load();
    release();
    tell?.();
  }

  const fail = (error: unknown) => {
    if (isPath(source)) readAhead.forget(source);
    end(() => onError?.(error));
  };
  player.addEventListener("ended", () => end(onEnded));
  player.addEventListener("error", () => fail(player.error));

  async function begin(): Promise<void> {
    const found = await addressOf(source);
    if (over) return found.release();
    release = found.release;
    player.src = found.address;
    // Loading puts the speed back, so it goes in as the default too.
    player.defaultPlaybackRate = rate;
    player.playbackRate = rate;
    await player.play();
    if (!over) onStarted?.();
  }
  begin().catch(fail);

  return {
    stop: () => end(),
    setSpeed: (value) => {
      rate = value || 1;
      player.defaultPlaybackRate = rate;
      player.playbackRate = rate;
    },
  };
}) satisfies Play;
