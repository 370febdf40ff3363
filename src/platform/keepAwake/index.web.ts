import type { KeepAwake } from "./types";

let wanted = false;
let lock: WakeLockSentinel | null = null;

async function hold(): Promise<boolean> {
  if (lock && !lock.released) return true;
  try {
    const taken = await navigator.wakeLock.request("screen");
    if (wanted) lock = taken;
    else await taken.release();
    return wanted;
  } catch {
    // Fails in old browsers, on http pages and with a low battery.
    return false;
  }
}

// Browsers release the lock when the page is hidden, so it is requested again when the page returns.
document.addEventListener("visibilitychange", () => {
  if (wanted && document.visibilityState === "visible") void hold();
});

export const keepAwake = {
  activate: () => {
    wanted = true;
    return hold();
  },
  deactivate: async () => {
    wanted = false;
    const held = lock;
    lock = null;
    await held?.release().catch(() => undefined);
    return true;
  },
} satisfies KeepAwake;
