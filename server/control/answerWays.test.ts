/*
 * Checks over HTTP how chosen answer ways change what clients receive. One server runs for all the
 * tests and is reset before each of them. The table tries single ways on single requests. The last
 * test turns on all of them, to see that they combine and that changed ids still work when a
 * client sends them back.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { type TestServer, startTestServer } from "../testClient";
import type { AnswerWay } from "./answerWays";

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
beforeEach(() => server.reset());
afterAll(() => server.close());

const choose = (ways: AnswerWay[] | "all") => server.send("PUT /_control/ways", { body: ways });

test.each<[AnswerWay, string, string, unknown]>([
  ["otherIds", "anna", "GET /api/User/clinics", [{ id: "21", organizationId: "1" }]],
  ["otherIds", "anna", "GET /api/organization/1/interpreter-service", [{ id: 1009 }]],
  ["nulls", "anna", "GET /api/user/library", [{ id: 51, playlistId: null }]],
  ["nulls", "anna", "GET /api/phrase/app?cultureCode=en-US", [{ id: 101, packages: null }]],
  ["emptyAsNothing", "bo", "GET /api/user/library", undefined],
  ["emptyAsNothing", "tom", "GET /api/account/feature-flags", undefined],
  ["smallCultures", "anna", "GET /api/AppText/en-US", [{ name: expect.any(String) }]],
])("%s changes what %s gets for %s", async (way, as, request, expected) => {
  await server.signIn(as);
  await choose([way]);
  const { status, headers, json } = await server.send(request, { as });
  expect(status).toBe(expected ? 200 : 204);
  if (!expected) expect(json).toBeUndefined();
  else expect((json as unknown[])[0]).toMatchObject((expected as object[])[0]!);
  if (way === "smallCultures") expect(headers.get("Content-Language")).toBe("en-us");
});

test("with all ways at once, requests can use the changed ids", async () => {
  const token = await server.signIn("anna");
  // The choice itself is still answered with a plain 204, since the ways to apply are read when a
  // request comes in. A later 204 would turn into a 200 with "Done".
  expect((await choose("all")).status).toBe(204);
  // The refusal first gets its missing members as null, such as the token, and is then wrapped in
  // `authResult`.
  const signIn = await server.send("POST /api/Account/Login", {
    body: { username: "anna@clinic.example", password: "wrong" },
  });
  expect([signIn.status, signIn.json]).toMatchObject([
    401,
    { authResult: { success: false, errorFeedbackKey: "IncorrectPassword", token: null } },
  ]);
  const library = () => server.send("GET /api/user/library", { token });
  const ids = ((await library()).json as { id: string }[]).map(({ id }) => id);
  // The usual ids are the numbers 51 to 54. Sent back as texts below, they become numbers again
  // before the reordering sees them.
  expect(ids).toEqual(["51", "52", "53", "54"]);
  const reordered = await server.send("PUT /api/user/library/reorder", {
    token,
    body: { userLibraryItemIds: ids.toReversed() },
  });
  expect([reordered.status, reordered.text]).toEqual([200, "Done"]);
  expect((await library()).json).toMatchObject([{ id: "54" }, {}, {}, { id: "51" }]);
  const missing = await server.send("GET /api/Device/unknown");
  expect([missing.status, missing.headers.get("Content-Type")]).toEqual([404, "text/html"]);
  expect(missing.text).toMatch(/^<!DOCTYPE/);
  expect((await server.send("PUT /_control/ways", { body: ["unheard"] })).status).toBe(400);
});
