// Speaks texts in a thread of its own. Plain JavaScript, since a worker doesn't inherit every TypeScript loader.
import { readFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import { parentPort } from "node:worker_threads";
import ESpeakNg from "espeak-ng";

const program = WebAssembly.compile(
  await readFile(fileURLToPath(new URL("espeak-ng.wasm", import.meta.resolve("espeak-ng")))),
);

/** Runs the program once. Returns the WAV file, or null if there is no such voice. */
async function speak(text, voice) {
  const compiled = await program;
  let complaint = "";
  const run = await ESpeakNg({
    arguments: ["-w", "spoken.wav", "-v", voice, "--", text],
    instantiateWasm: (imports, use) => {
      WebAssembly.instantiate(compiled, imports).then((instance) => use(instance, compiled));
      return {};
    },
    stdin: () => null,
    print: () => {},
    printErr: (line) => (complaint += line),
  });
  if (run.FS.analyzePath("spoken.wav").exists) return run.FS.readFile("spoken.wav");
  if (/voice/i.test(complaint)) return null;
  throw new Error(complaint || "Nothing was spoken");
}

parentPort.on("message", async ({ id, text, voices }) => {
  try {
    let wav = null;
    for (const voice of voices) wav ??= await speak(text, voice);
    parentPort.postMessage({ id, wav });
  } catch (error) {
    parentPort.postMessage({ id, error: String(error?.message ?? error) });
  }
});
