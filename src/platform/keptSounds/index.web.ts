import type { KeptSounds } from "./types";

// Kept in memory: available at once, hidden from other tabs, and gone with the page.
const addresses = new Set<string>();

function release(address: string): void {
  URL.revokeObjectURL(address);
  addresses.delete(address);
}

export const keptSounds = {
  keep: async (sound) => {
    const address = URL.createObjectURL(new Blob([sound]));
    addresses.add(address);
    return address;
  },
  fetch: async (address, signal) => {
    const answer = await fetch(address, { signal, cache: "no-store" });
    if (!answer.ok) throw new Error(`The sound's address answered ${answer.status}`);
    return new Uint8Array(await answer.arrayBuffer());
  },
  remove: async (source) => release(source),
  clear: async () => addresses.forEach(release),
} satisfies KeptSounds;
