// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from "vitest";
import { storage } from "#/platform/storage";

type Body = Record<string, unknown>;

const week = { token: "t", expiresIn: "604800s" };
const asked: { path: string; body: Body }[] = [];
let answers: Record<string, Response>;

beforeEach(() => {
  asked.length = 0;
  answers = {};
  vi.stubGlobal("fetch", async (address: string, { body }: { body: string }) => {
    const path = new URL(address).pathname.split("/").at(-1) ?? "";
    asked.push({ path, body: JSON.parse(body) as Body });
    return answers[path] ?? Response.json({ refreshToken: "r", authToken: week, ...week });
  });
});

/** Loads the modules again, as a restart would. */
async function start() {
  vi.resetModules();
  return import("./firebaseSettings");
}

it("sends the signals, also with the first request after a restart", async () => {
  const first = await start();
  answers = { "firebase:fetch": Response.json({ entries: { feature: "true" } }) };
  await Promise.all([
    first.setSignals({ organization_name: "care" }),
    first.setSignals({ organization_id: "7" }),
  ]);
  expect(await first.fetchSettings()).toEqual({ feature: "true" });

  const second = await start();
  answers = { "firebase:fetch": Response.json({ state: "NO_TEMPLATE" }) };
  expect(await second.fetchSettings()).toEqual({});
  await second.setSignals({ organization_name: null });
  answers = { "firebase:fetch": Response.json({}) };
  await expect(second.fetchSettings()).rejects.toThrow("without settings");
  expect(asked.map(({ path, body }) => [path, body.custom_signals])).toEqual([
    ["installations", undefined],
    ["firebase:fetch", { organization_name: "care", organization_id: "7" }],
    ["firebase:fetch", { organization_name: "care", organization_id: "7" }],
    ["firebase:fetch", { organization_id: "7" }],
  ]);
});

it("registers again if the service no longer knows the installation", async () => {
  const installation = { id: "c1", refreshToken: "old", token: "old", endsAt: Date.now() };
  await storage.setItem("lumaro.firebase", JSON.stringify({ installation, signals: {} }));
  answers = {
    "authTokens:generate": new Response(null, { status: 404 }),
    "firebase:fetch": Response.json({ entries: {} }),
  };
  await (await start()).fetchSettings();
  expect(asked.map(({ path }) => path)).toEqual([
    "authTokens:generate",
    "installations",
    "firebase:fetch",
  ]);
  expect(asked.at(-1)?.body.app_instance_id_token).toBe("t");
});
