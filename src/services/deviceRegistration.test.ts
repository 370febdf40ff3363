// @vitest-environment jsdom
import { beforeEach, describe, expect, it } from "vitest";
import { storage } from "#/platform/storage";
import { ensureDeviceRegistered } from "#/services/deviceRegistration";
import { scriptFetch, type SentRequest } from "#/testing/scriptedFetch";

/**
 * Stands for the id the app remembers. It outlives a call of `start`, so calling that again within
 * a test acts like the next launch.
 */
let registeredId: string | boolean | undefined;

function start(): Promise<void> {
  return ensureDeviceRegistered({
    registeredId,
    setRegisteredId: (id) => {
      registeredId = id;
    },
  });
}

const line = ({ method, path, query }: SentRequest) => `${method} ${path}${query}`;

// Both storages and the variable carry over from one start to the next, so leftovers would steer
// the following test.
beforeEach(async () => {
  localStorage.clear();
  await storage.removeMany(await storage.keys());
  registeredId = undefined;
});

describe("device registration", () => {
  // Neither `undefined` nor `true` holds an id that could be checked, so no GET comes first. The
  // 500 shows that the new id is kept even if the registration is refused.
  it.each([undefined, true])("registers a new random id when %s is stored", async (stored) => {
    registeredId = stored;
    const { sent } = scriptFetch(() => ({ status: 500 }));
    await start();
    expect(sent.map(line)).toEqual(["POST /api/Device"]);
    expect(sent[0]?.body).toEqual({
      locale: "en-US",
      operatingSystem: "web",
      uniqueId: registeredId,
    });
    // The pattern of a random UUID: version digit 4, then a variant digit from 8 to b.
    expect(registeredId).toMatch(
      /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/,
    );
    expect(localStorage.getItem("deviceKey")).toBe(registeredId);
  });

  it("moves the playlists of a forgotten device, and tries again until they have moved", async () => {
    registeredId = "old";
    localStorage.setItem("deviceKey", "old");
    let isTransferWorking = false;
    const { sent } = scriptFetch(({ path }) => {
      // The 404 means that the backend doesn't know this id, which leads to a new one.
      if (path === "/api/Device/old") return { status: 404 };
      if (path.endsWith("/playlist-transfer"))
        return isTransferWorking ? { status: 204 } : "no connection";
      return { status: 204 };
    });
    await start();
    // Built after the start, because `registeredId` holds the new id only from then on.
    const transfer = `POST /api/Device/old/playlist-transfer?newUniqueId=${registeredId}`;
    expect(sent.map(line)).toEqual(["GET /api/Device/old", "POST /api/Device", transfer]);

    isTransferWorking = true;
    for (let starts = 0; starts < 2; starts += 1) await start();
    const check = `GET /api/Device/${registeredId}`;
    // The first three requests belong to the first start. The second start checks the new id and
    // repeats the move, now with success, so the third only checks.
    expect(sent.slice(3).map(line)).toEqual([check, transfer, check]);
  });

  // A 404 is taken as final, while a 500 is tried again on later starts, up to five times in all.
  it.each([
    { status: 404, tries: 1 },
    { status: 500, tries: 5 },
  ])("asks $tries times where moving is answered with $status", async ({ status, tries }) => {
    registeredId = "old";
    localStorage.setItem("deviceKey", "old");
    const { sent } = scriptFetch(({ path }) => {
      if (path === "/api/Device/old") return { status: 404 };
      return { status: path.endsWith("/playlist-transfer") ? status : 204 };
    });
    // Seven starts are more than the five tries, so the count shows that the moving is given up.
    for (let starts = 0; starts < 7; starts += 1) await start();
    expect(sent.filter(({ path }) => path.endsWith("/playlist-transfer"))).toHaveLength(tries);
  });

  it("moves the playlists made under an id whose registration got no answer", async () => {
    let isBackendThere = false;
    const { sent } = scriptFetch(() => (isBackendThere ? { status: 204 } : "no connection"));
    await expect(start()).rejects.toThrow();
    const firstId = localStorage.getItem("deviceKey");

    isBackendThere = true;
    await start();
    // The unanswered id isn't used again, but it stays known as the source of the move.
    expect(registeredId).not.toBe(firstId);
    // Leaves out the single request of the failed start. The second start registers right away,
    // without asking for the first id.
    expect(sent.slice(1).map(line)).toEqual([
      "POST /api/Device",
      `POST /api/Device/${firstId}/playlist-transfer?newUniqueId=${registeredId}`,
    ]);
  });

  // None of these answers tells whether the backend knows the id. Only the check is sent, and
  // unlike a registration without an answer, it doesn't make the start reject.
  it.each(["no connection" as const, { status: 503 }, { status: 429 }])(
    "keeps its id when asking for it brings %j",
    async (answer) => {
      registeredId = "old";
      localStorage.setItem("deviceKey", "old");
      const { sent } = scriptFetch(() => answer);
      await start();
      expect([registeredId, localStorage.getItem("deviceKey")]).toEqual(["old", "old"]);
      expect(sent).toHaveLength(1);
    },
  );
});
