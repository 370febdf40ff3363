import { wait } from "#/platform/scheduling/wait";

const BLOCK_BYTES = 256 * 1024;
const SLICE_BYTES = 64 * 1024;
/** Longest time between pauses, which leaves most of each frame to the screen. */
const LONGEST_STRETCH_MS = 4;

/** Reads the file in blocks, so that half a gigabyte neither fills the memory nor blocks the screen. */
export async function digestInBlocks(
  size: number,
  read: (start: number, end: number) => Uint8Array | Promise<Uint8Array>,
): Promise<string> {
  const [{ sha256 }, { bytesToHex }] = await Promise.all([
    import("@noble/hashes/sha2.js"),
    import("@noble/hashes/utils.js"),
  ]);
  const hash = sha256.create();
  let begun = performance.now();
  for (let start = 0; start < size; start += BLOCK_BYTES) {
    const block = await read(start, Math.min(start + BLOCK_BYTES, size));
    for (let slice = 0; slice < block.length; slice += SLICE_BYTES) {
      hash.update(block.subarray(slice, slice + SLICE_BYTES));
      if (performance.now() - begun < LONGEST_STRETCH_MS) continue;
      await wait(0);
      begun = performance.now();
    }
  }
  return bytesToHex(hash.digest());
}
