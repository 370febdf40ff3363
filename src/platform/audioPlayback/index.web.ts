import { NoSoundOutputError } from "#/platform/loudspeaker/NoSoundOutputError";
import { fillInLength } from "#/platform/pcm/WavReader";
import { cancellation } from "#/platform/speechStream/cancellation";
import { ReadAhead } from "./ReadAhead";
import type { HoldToPlay, Play, PrepareToPlay } from "./types";

const isPath = (source: string | number): source is string =>
  typeof source === "string" && source.startsWith("/") && !source.startsWith("//");

const toBlob = (sound: Uint8Array<ArrayBuffer>) => new Blob([fillInLength(sound)]);
const readAhead = new ReadAhead(async (path) => {
  const { files } = await import("#/platform/files");
  return toBlob(await files.read(path));
});
export const prepareToPlay = readAhead.prepare satisfies PrepareToPlay;
export const holdToPlay = ((path, sound) =>
  readAhead.hold(path, Promise.resolve(toBlob(sound)))) satisfies HoldToPlay;
export const { isHeld: isHeldToPlay } = readAhead;

/** An address that the browser can play, and a function that frees it. */
async function addressOf(
  source: string | number,
): Promise<{ address: string; release: () => void }> {
  if (isPath(source)) {
    // A failed read is fine: the app's own sounds lie on the server, at paths that look the same.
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

/**
 * Safari lets a player start without a press only if it was once loaded during one. So one is kept in reserve, and a
 * finished player is reused.
 */
let spare: HTMLAudioElement | undefined;

function unlockPlayer(): void {
  if (spare) return;
  spare = new Audio();
  spare.load();
}
for (const press of ["click", "keydown"]) window.addEventListener(press, unlockPlayer, true);

function takePlayer(): HTMLAudioElement {
  const player = spare ?? new Audio();
  spare = undefined;
  return player;
}

/** Firefox reports a missing audio output only after playback has begun. */
function errorOf({ error }: HTMLAudioElement): unknown {
  return /MediaSink/.test(error?.message ?? "") ? new NoSoundOutputError() : error;
}

export const play = ((source, { signal }, { speed, onStarted } = {}) =>
  new Promise<void>((resolve, reject) => {
    if (signal.aborted) return reject(cancellation());
    const player = takePlayer();
    let release = () => {};
    const listening = new AbortController();
    const isOver = () => listening.signal.aborted;

    function end(settle: () => void): void {
      if (isOver()) return;
      listening.abort();
      player.pause();
      player.removeAttribute("src");
      player.load();
      // Before settling: the next sound needs the player at once.
      spare = player;
      release();
      settle();
    }
    const fail = (error: unknown) => {
      if (isPath(source) && !isOver()) readAhead.forget(source);
      end(() => reject(error ?? new Error("The sound can't be played")));
    };
    const whileListening = { signal: listening.signal };
    signal.addEventListener("abort", () => end(() => reject(cancellation())), whileListening);
    player.addEventListener("ended", () => end(resolve), whileListening);
    let isHeard = false;
    const onPause = () => {
      // Paused by a call or a locked screen, after which some browsers never resume.
      if (isHeard && player.paused && !player.ended) end(() => reject(cancellation()));
    };
    player.addEventListener("pause", onPause, whileListening);
    player.addEventListener("error", () => fail(errorOf(player)), whileListening);

    async function begin(): Promise<void> {
      const found = await addressOf(source);
      if (isOver()) return found.release();
      release = found.release;
      player.src = found.address;
      // Loading resets the speed to the default, so both are set.
      player.defaultPlaybackRate = speed || 1;
      player.playbackRate = speed || 1;
      await player.play();
      isHeard = true;
      if (!isOver()) onStarted?.();
    }
    begin().catch(fail);
  })) satisfies Play;
