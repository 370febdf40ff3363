/*
 * Checks that the model files which the server makes agree with the list of paths, sizes and
 * digests that the app carries. Two tests compare content directly, while the last starts a server
 * and downloads over HTTP, including a broken download and its continuation. If the generated
 * content changes, the list has to change with it.
 */
import { createHash } from "node:crypto";
import { expect, test } from "vitest";
import { modelDescriptions } from "../../src/offline/catalogue/modelDescriptions";
import { standInModels } from "../../src/offline/catalogue/standInModels";
import { bundledStandIn, standInBytes } from "../../src/platform/inference/standInBytes";
import { startTestServer } from "../testClient";
import { standInFile } from "./standInModels";

const digestOf = (bytes: Uint8Array) => createHash("sha256").update(bytes).digest("hex");

test.each(modelDescriptions)("the app expects the files of $id that are served", (model) => {
  const expected = standInModels[model.id];
  expect(
    expected.map(([path]) => {
      // The address has the same form as in a download, with the revision in the middle. A missing
      // file fails the test at the next line.
      const file = standInFile(`${model.id}/${model.revision}/${path}`)!;
      return [path, file.length, digestOf(file)];
    }),
  ).toEqual(expected);
});

test("the file that is bundled with the app has the same content", () => {
  const [[path, bytes, digest]] = standInModels["silero-vad-litert-6.2.3"];
  expect(bundledStandIn).toEqual({ path: `silero-vad-litert-6.2.3/${path}`, bytes });
  expect(digestOf(standInBytes(bundledStandIn.path, bytes))).toBe(digest);
});

test("a download that broke off can be resumed", async () => {
  const server = await startTestServer();
  const { id, revision } = modelDescriptions.find(({ id }) => id === "parakeet-tdt-v3-litert")!;
  // The second file, because the first one of this model holds JSON instead of generated bytes.
  const [path, bytes, digest] = standInModels["parakeet-tdt-v3-litert"][1];
  const address = `/files/models/${id}/${revision}/${path}`;
  await server.send("POST /_control/next", { body: { path: address, cutAfter: 9_000_000 } });

  // A broken connection is a result here, not a failure: the pieces that arrived before it are
  // kept for joining.
  const download = async (from: number) => {
    const response = await fetch(server.origin + address, { headers: { Range: `bytes=${from}-` } });
    const pieces: Uint8Array[] = [];
    let whole = true;
    try {
      for await (const piece of response.body!) pieces.push(piece);
    } catch {
      whole = false;
    }
    return { response, whole, received: Buffer.concat(pieces) };
  };
  const first = await download(0);
  expect([first.whole, first.received.length]).toEqual([false, 9_000_000]);
  // Offsets count from 0, so after 9,000,000 bytes the first one missing has exactly this number.
  const rest = await download(9_000_000);
  expect([rest.whole, rest.response.status, rest.response.headers.get("Content-Range")]).toEqual([
    true,
    206,
    `bytes 9000000-${bytes - 1}/${bytes}`,
  ]);
  expect(digestOf(Buffer.concat([first.received, rest.received]))).toBe(digest);

  const asked = async (method: string, range?: string) => {
    const response = await fetch(server.origin + address, {
      method,
      headers: range ? { Range: range } : {},
    });
    // Only status and headers matter, so the body is given up instead of waiting for a slowed
    // download.
    await response.body?.cancel();
    const { headers } = response;
    return [response.status, headers.get("Content-Length"), headers.get("Cache-Control")];
  };
  expect(await asked("HEAD")).toEqual([200, String(bytes), "no-store"]);
  // The last byte has the number bytes - 1, so this range starts just past the end.
  expect((await asked("GET", `bytes=${bytes}-`))[0]).toBe(416);
  await server.close();
});
