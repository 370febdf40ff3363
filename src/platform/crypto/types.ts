export type Crypto = {
  /** Digest of the text's UTF-8 bytes in lower-case hexadecimal digits. */
  sha256(text: string): Promise<string>;
  /** A random UUID (version 4). */
  randomId(): string;
  randomBytes(count: number): Uint8Array;
};
