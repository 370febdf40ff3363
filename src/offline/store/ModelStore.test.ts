// @vitest-environment jsdom
import { createHash } from "node:crypto";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { OfflineModel } from "#/offline/catalogue/offlineModel";
import { files } from "#/platform/files";
import { Deferred } from "#/platform/scheduling/Deferred";
import { ModelStore } from "./ModelStore";

vi.hoisted(() => {
  process.env.EXPO_PUBLIC_ENV = "Development";
});

// The delays before an interrupted download is resumed.
vi.mock("#/platform/scheduling/wait", () => ({ wait: async () => {} }));

const big = Buffer.from(Uint8Array.from({ length: 300_000 }, (_, index) => (index * 7) % 251));
const small = Buffer.from("a few words");
const sha256 = (bytes: Buffer) => createHash("sha256").update(bytes).digest("hex");

type Answer = { status?: number; cutAfter?: number; stayAfter?: number; body?: Buffer };
/** The server's answers to the next requests. Later ones succeed. */
const answers: Answer[] = [];
const asked: string[] = [];
let server: Server;
let origin: string;

beforeAll(async () => {
  server = createServer((request, response) => {
    const name = request.url ?? "";
    const range = request.headers.range;
    asked.push(range ? `${name} ${range}` : name);
    response.setHeader("Access-Control-Allow-Origin", "*");
    const { status, cutAfter, stayAfter, body } = answers.shift() ?? {};
    if (status) return response.writeHead(status).end();
    const whole = body ?? (name.endsWith("big") ? big : small);
    const from = Number(/\d+/.exec(range ?? "")?.[0] ?? 0);
    const part = whole.subarray(from);
    response.writeHead(range ? 206 : 200, {
      "Content-Length": part.length,
      ...(range && { "Content-Range": `bytes ${from}-${whole.length - 1}/${whole.length}` }),
    });
    if (stayAfter !== undefined) return response.write(part.subarray(0, stayAfter));
    if (cutAfter === undefined) return response.end(part);
    return response.write(part.subarray(0, cutAfter), () =>
      setTimeout(() => response.destroy(), 20),
    );
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});

afterAll(() => {
  server.closeAllConnections();
  server.close();
});

const root = `${files.supportFolder}/LinguisticModels`;
const folder = `${root}/talker/r1`;

beforeEach(async () => {
  answers.length = 0;
  asked.length = 0;
  await files.remove(files.supportFolder);
  await files.write("/shipped/ear/ear.bin", small);
});

const model = (id: string, changes: Partial<OfflineModel> = {}): OfflineModel => ({
  id,
  name: id,
  revision: "r1",
  source: "",
  bundled: false,
  artifacts: [
    { path: "small", url: `${origin}/small`, bytes: small.length, sha256: sha256(small) },
    { path: "sub/big", url: `${origin}/big`, bytes: big.length, sha256: sha256(big) },
  ],
  languages: [],
  workflows: [],
  capability: "translator",
  ...changes,
});
const total = small.length + big.length;

const ear = () =>
  model("ear", {
    bundled: true,
    artifacts: [{ path: "ear.bin", url: "", bytes: small.length, sha256: sha256(small) }],
  });

function createStore(changes: Partial<OfflineModel> = {}, means: Partial<typeof files> = {}) {
  const catalogue = [ear(), model("talker", changes)];
  return new ModelStore(catalogue, () => "/shipped", { ...files, ...means });
}
const talker = { id: "talker" };

it("downloads a model, reports the progress, finds it after a restart, and removes it", async () => {
  const store = createStore();
  const seen: number[] = [];
  store.subscribe(() => seen.push(store.status(talker).downloadedBytes));
  await store.download("talker");
  expect(store.status(talker)).toEqual({
    state: "installed",
    downloadedBytes: total,
    totalBytes: total,
  });
  expect(seen).toEqual(seen.toSorted((one, other) => one - other));

  const next = createStore();
  await next.refresh();
  expect(next.status(talker).state).toBe("installed");
  expect(next.status({ id: "ear" }).state).toBe("installed");
  const lease = await next.acquire(["talker", "ear", "talker"]);
  expect(lease.files).toEqual({
    "talker/small": `${folder}/small`,
    "talker/sub/big": `${folder}/sub/big`,
    "ear/ear.bin": "/shipped/ear/ear.bin",
  });
  await expect(next.remove("talker")).rejects.toThrow("offline_modelInUse");
  lease.release();
  lease.release();
  await next.remove("talker");
  expect(next.status(talker).state).toBe("missing");
  expect(await files.exists(`${root}/talker`)).toBe(false);
  await expect(next.acquire(["talker"])).rejects.toThrow("offline_modelsRequired");
  await expect(next.remove("ear")).rejects.toThrow("offline_modelInUse");
});

it("resumes a cancelled download, also after a restart", async () => {
  const store = createStore();
  answers.push({}, { stayAfter: 100_000 });
  const running = store.download("talker");
  await vi.waitFor(() => expect(store.status(talker).downloadedBytes).toBe(100_000 + small.length));
  await expect(store.download("talker")).rejects.toThrow("offline_modelInUse");
  await expect(store.acquire(["talker"])).rejects.toThrow("offline_modelsRequired");
  store.cancel("talker");
  await running;
  expect(store.status(talker)).toEqual({
    state: "cancelled",
    downloadedBytes: 100_000 + small.length,
    totalBytes: total,
  });
  const next = createStore();
  await next.refresh();
  expect(next.status(talker).state).toBe("missing");
  await next.download("talker");
  expect(next.status(talker).state).toBe("installed");
  expect(asked).toEqual(["/small", "/big", "/big bytes=100000-"]);
});

it("cancels a download at once, also while a file is being verified", async () => {
  const check = new Deferred<string>();
  const store = createStore({}, { sha256: () => check.promise });
  const running = store.download("talker");
  await vi.waitFor(() => expect(store.status(talker).downloadedBytes).toBe(small.length));
  store.cancel("talker");
  await running;
  expect(store.status(talker).state).toBe("cancelled");

  // The next download shares the running verification.
  const next = store.download("talker");
  check.resolve(sha256(small));
  await vi.waitFor(() => expect(asked).toEqual(["/small", "/big"]));
  await next;
});

it("resumes a download when the network returns, and fails when no more data arrives", async () => {
  const store = createStore();
  const nothing = { cutAfter: 0 };
  answers.push({}, { cutAfter: 100_000 }, nothing, nothing, { cutAfter: 50_000 });
  answers.push(...Array.from({ length: 4 }, () => nothing));
  await store.download("talker");
  expect(store.status(talker)).toMatchObject({ state: "failed", error: "offline_downloadFailed" });
  await store.download("talker");
  expect(store.status(talker).state).toBe("installed");
  expect(asked.slice(2)).toEqual([
    ...Array.from({ length: 3 }, () => "/big bytes=100000-"),
    ...Array.from({ length: 5 }, () => "/big bytes=150000-"),
  ]);
});

const changed = Buffer.from(big);
changed[5] = 0;

it.each<[string, string, Answer[], Partial<OfflineModel>, Partial<typeof files>, number]>([
  ["a refused request", "offline_accessRequired", [{ status: 403 }], {}, {}, 1],
  ["a server without the file", "offline_downloadFailed", [{ status: 404 }], {}, {}, 1],
  ["a damaged file", "offline_integrityFailed", [{}, { body: changed }], {}, {}, 2],
  ["too little room", "offline_storageFull", [], {}, { freeSpace: async () => 2 * total - 1 }, 0],
  [
    "a disk that fills up meanwhile",
    "offline_storageFull",
    [],
    {},
    { write: () => Promise.reject(new Error("ENOSPC: no space left on device")) },
    2,
  ],
  [
    "a disk that fills up and says so in another language",
    "offline_storageFull",
    [],
    {},
    {
      freeSpace: vi.fn(async () => 1000).mockResolvedValueOnce(2 * total),
      download: () => Promise.reject(new Error("Kein Speicherplatz verfügbar")),
    },
    0,
  ],
  [
    "a file without a digest",
    "offline_accessRequired",
    [],
    { artifacts: [{ path: "a", url: "https://models.example/a", bytes: 1, sha256: "" }] },
    {},
    0,
  ],
  [
    "an unprotected address",
    "offline_downloadFailed",
    [],
    { artifacts: [{ path: "a", url: "http://models.example/a", bytes: 1, sha256: sha256(big) }] },
    {},
    0,
  ],
])(
  "reports %s, and doesn't lease the model",
  async (_case, error, given, changes, means, requests) => {
    const store = createStore(changes, means);
    answers.push(...given);
    await store.download("talker");
    expect(store.status(talker)).toMatchObject({ state: "failed", error });
    expect(asked).toHaveLength(requests);
    expect(await files.exists(folder)).toBe(false);
    await expect(store.acquire(["talker"])).rejects.toThrow("offline_modelsRequired");
  },
);

it("detects a damaged model when it is used, and downloads only the damaged file again", async () => {
  const store = createStore();
  await store.download("talker");
  (await store.acquire(["talker"])).release();
  await files.write(`${folder}/sub/big`, changed);
  await expect(store.acquire(["talker"])).rejects.toThrow("offline_integrityFailed");
  await store.refresh();
  expect(store.status(talker)).toMatchObject({ state: "failed", error: "offline_integrityFailed" });
  expect(store.inUse("talker")).toBe(false);
  asked.length = 0;
  await store.download("talker");
  expect(asked).toEqual(["/big"]);
  (await store.acquire(["talker"])).release();
});

it("verifies an unchanged file only once", async () => {
  const digest = vi.fn(files.sha256);
  const store = createStore({}, { sha256: digest });
  await store.download("talker");
  for (let time = 0; time < 2; time += 1) (await store.acquire(["talker"])).release();
  expect(digest).toHaveBeenCalledTimes(2);

  // After a restart, a session opens while the models are still being preloaded.
  digest.mockClear();
  const restarted = createStore({}, { sha256: digest });
  await Promise.all([restarted.acquire(["talker"]), restarted.acquire(["talker"])]);
  expect(digest).toHaveBeenCalledTimes(2);
});

it("unloads a preloaded model before it is removed", async () => {
  const store = createStore();
  await store.download("talker");
  const unload = vi.fn(async () => {
    await expect(store.acquire(["talker"])).rejects.toThrow("offline_modelInUse");
    warm.release();
  });
  const warm = await store.acquire(["talker"], unload);
  expect([store.inUse("talker"), store.inUse("talker", false)]).toEqual([true, false]);
  const working = await store.acquire(["talker"]);
  await expect(store.remove("talker")).rejects.toThrow("offline_modelInUse");
  expect(unload).not.toHaveBeenCalled();
  working.release();
  await store.remove("talker");
  expect(unload).toHaveBeenCalledOnce();
  expect(await files.exists(folder)).toBe(false);
});

it.each<Partial<OfflineModel>>([
  { id: "" },
  { id: ".." },
  { id: "../sounds" },
  { revision: "../../sounds" },
  { artifacts: [{ path: "../../../sounds/a", url: "", bytes: 1, sha256: sha256(small) }] },
])("refuses paths outside its folder: %j", async (changes) => {
  const store = new ModelStore([model("talker", changes)], () => "/shipped");
  await files.write(`${files.supportFolder}/sounds/a`, "1");
  await store.refresh();
  const id = changes.id ?? "talker";
  for (const act of [store.remove(id), store.download(id), store.acquire([id])])
    await expect(act).rejects.toThrow("offline_modelUnavailable");
  expect(await files.readText(`${files.supportFolder}/sounds/a`)).toBe("1");
});

it("finds downloaded models even if the shipped ones can't be found", async () => {
  await createStore().download("talker");
  const store = new ModelStore([ear(), model("talker")], () =>
    Promise.reject(new Error("offline_runtimeUnavailable")),
  );
  await expect(store.refresh()).rejects.toThrow("offline_runtimeUnavailable");
  expect(store.status(talker).state).toBe("installed");
});
