import type { Play } from "./types";

/** An address that the browser can play, and the way to let go of it. */
async function addressOf(
  source: string | number,
): Promise<{ address: string; release: () => void }> {
  if (typeof source === "string" && source.startsWith("/") && !source.startsWith("//")) {
    const { files } = await import("#/platform/files");
    // Sounds of the app itself lie on the server, at paths that look the same.
    if (await files.exists(source)) {
      const address = URL.createObjectURL(new Blob([await files.read(source)]));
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

  const fail = (error: unknown) => end(() => onError?.(error));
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
