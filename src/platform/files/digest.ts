const BLOCK_BYTES = 1024 * 1024;

/** Reads the file block by block, so that one of half a gigabyte neither fills the memory nor stops the app. */
export async function digestInBlocks(
  size: number,
  read: (start: number, end: number) => Uint8Array | Promise<Uint8Array>,
): Promise<string> {
  const [{ sha256 }, { bytesToHex }] = await Promise.all([
    import("@noble/hashes/sha2.js"),
    import("@noble/hashes/utils.js"),
  ]);
  const hash = sha256.create();
  for (let start = 0; start < size; start += BLOCK_BYTES) {
    hash.update(await read(start, Math.min(start + BLOCK_BYTES, size)));
    await new Promise((resolve) => setTimeout(resolve, 0));
  }
  return bytesToHex(hash.digest());
}
