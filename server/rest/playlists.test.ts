/*
 * Runs the playlist and library endpoints over HTTP against one test server that is shared by the
 * tests and reset before each, so no test depends on records left by another. Most requests go out
 * as anna, and their effect is read back through a later GET rather than from the reply.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import type { Playlist, YourLibraryItem } from "../../src/services/records";
import { type TestServer, startTestServer } from "../testClient";

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
beforeEach(() => server.reset());
afterAll(() => server.close());

/**
 * The status is dropped and Reply is only asserted, so a refused request shows up in the body or
 * in what a later GET returns.
 */
const send = async <Reply>(request: string, body?: unknown, device = "device-1") =>
  (await server.send(request, { as: "anna", body, headers: { "Device-Key": device } }))
    .json as Reply;
const names = async (device?: string) =>
  (await send<Playlist[]>("GET /api/Playlist", undefined, device)).map((playlist) => playlist.name);

test("a list is made, filled, given an icon and removed together with its library item", async () => {
  const { id } = await send<Playlist>("POST /api/Playlist", {
    name: "Evening",
    labels: [],
    originalContentGroupId: 13,
  });
  // The repeated 103 is added once, and new labels go behind those already there.
  expect(await send("POST /api/Playlist/31/labels", { labelIds: [102, 103, 103] })).toMatchObject({
    labels: [101, 106, 102, 103],
  });
  await send(`POST /api/Playlist/${id}/labels`, { labelIds: [101, 102, 103] });
  await send(`DELETE /api/Playlist/${id}/labels`, { labelIds: [102] });
  await send(`POST /api/playlist/${id}/icon/6`);
  expect((await send<Playlist[]>("GET /api/Playlist")).at(-1)).toEqual({
    id,
    name: "Evening",
    labels: [101, 103],
    originalContentGroupId: 13,
    imageUrl: `${server.origin}/files/images/tooth.png`,
  });

  const library = async () =>
    (await send<YourLibraryItem[]>("GET /api/user/library")).map(
      (item) => item.playlistId ?? item.contentGroupId,
    );
  expect(await library()).toEqual([13, 31, 32, 99, id]);
  // Items 53 and 51 move to the front in the order given, which puts 32 before 13; 4711 matches no
  // item and is ignored.
  await send("PUT /api/user/library/reorder", { userLibraryItemIds: [53, 51, 4711] });
  expect(await library()).toEqual([32, 13, 31, 99, id]);
  await send(`DELETE /api/Playlist/${id}`);
  expect(await library()).toEqual([32, 13, 31, 99]);
  const star = () => send<YourLibraryItem>("POST /api/user/library", { contentGroupId: 16 });
  expect(await star()).toEqual(await star());
});

// Both sides of the length limit are tried, 50 and 51 characters. The 409 needs max to have
// reached the limit of lists in the test records already.
test.each([
  ["anna", "", 400],
  ["anna", " ", 200],
  ["anna", "x".repeat(50), 200],
  ["anna", "x".repeat(51), 400],
  ["max", "One too many", 409],
])("%s makes a list named %j: %i", async (as, name, status) => {
  expect((await server.send("POST /api/Playlist", { as, body: { name, labels: [] } })).status).toBe(
    status,
  );
});

test("playlists of a removed device are hidden until they are transferred", async () => {
  const register = (uniqueId: string) =>
    send("POST /api/Device", { uniqueId, locale: "en-US", operatingSystem: "web" });
  await register("phone");
  // This first read as "phone" also writes: lists without a device get this one.
  expect(await names("phone")).toEqual(["Morning round", "Night"]);
  expect(await names("tablet")).toEqual(["Morning round", "Night"]);
  await server.send("DELETE /_control/records/devices/phone");
  expect((await server.send("GET /api/Device/phone")).status).toBe(404);
  // With its device record gone, "phone" still matches by its own key, while "tablet" no longer
  // sees the lists.
  expect([await names("tablet"), await names("phone")]).toEqual([[], ["Morning round", "Night"]]);
  await send("POST /api/Device/phone/playlist-transfer?newUniqueId=tablet");
  expect(await names("tablet")).toEqual(["Morning round", "Night"]);
});

test("a clinic keeps the order of its lists", async () => {
  const { id } = await send<Playlist>("POST /api/clinic/21/playlist", {
    name: "New",
    labels: [101],
    imageName: "",
    isPrivate: true,
    areas: [],
  });
  // List 41 isn't named, so it follows the named ones.
  await send("POST /api/clinic/21/playlist/order", { playlistIds: [id, 42] });
  expect(
    (await send<Playlist[]>("GET /api/Playlist/clinic/21")).map((playlist) => playlist.id),
  ).toEqual([id, 42, 41]);
  expect(await names()).toEqual(["Morning round", "Night"]);
});
