import type { KeptSounds } from "./types";

// In memory: at hand at once, out of other tabs' reach, and gone with the page.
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
  remove: async (source) => release(source),
  clear: async () => addresses.forEach(release),
} satisfies KeptSounds;
