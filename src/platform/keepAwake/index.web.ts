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
    // An old browser, a plain http page or an empty battery.
    return false;
  }
}

// Browsers take the lock away from a hidden page and leave it to the page to ask again.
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
