/** 20 ms of 16 kHz mono 16-bit sound. */
export const frameBytes = 640;
const loudFrom = 260;

/** Is the root mean square of these samples over what counts as speech? */
export function isLoud(pcm: Buffer): boolean {
  const samples = pcm.length >> 1;
  let squares = 0;
  for (let at = 0; at < samples * 2; at += 2) {
    const sample = pcm.readInt16LE(at);
    squares += sample * sample;
  }
  return squares > loudFrom * loudFrom * samples;
}

export function wavFile(pcm: Buffer, sampleRate: number): Buffer {
  const header = Buffer.alloc(44);
  header.write("RIFF", 0, "latin1");
  header.writeUInt32LE(36 + pcm.length, 4);
  header.write("WAVEfmt ", 8, "latin1");
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(sampleRate, 24);
  header.writeUInt32LE(sampleRate * 2, 28);
  header.writeUInt16LE(2, 32);
  header.writeUInt16LE(16, 34);
  header.write("data", 36, "latin1");
  header.writeUInt32LE(pcm.length, 40);
  return Buffer.concat([header, pcm]);
}

/** The samples of a WAV file; empty if there are none. */
export function samplesOf(wav: Buffer): Buffer {
  if (wav.toString("latin1", 0, 4) !== "RIFF" || wav.toString("latin1", 8, 12) !== "WAVE")
    return Buffer.alloc(0);
  for (let at = 12; at + 8 <= wav.length;) {
    const length = wav.readUInt32LE(at + 4);
    const start = at + 8;
    // A streamed file has the length 0 or the highest possible one.
    if (wav.toString("latin1", at, at + 4) === "data")
      return wav.subarray(start, length ? start + length : undefined);
    at = start + length + (length % 2);
  }
  return Buffer.alloc(0);
}
