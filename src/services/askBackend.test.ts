// @vitest-environment jsdom
import { expect, it } from "vitest";
import { readList, readNothing, readRecord } from "#/services/answerReaders";
import { askBackend } from "#/services/askBackend";
import { scriptFetch } from "#/testing/scriptedFetch";

const address = "http://localhost:3000/api/icon/app";
const readIcon = ({ id }: { id?: number }) => (typeof id === "number" ? { id } : undefined);
const asHtml = { headers: { "Content-Type": "text/html; charset=utf-8" } };
const page = { ...asHtml, body: "<!DOCTYPE html><h1>Welcome</h1>" };

it.each([
  ["a list", [{ id: 1 }, {}, null, { id: 2 }], { ok: true, value: [{ id: 1 }, { id: 2 }] }],
  ["an empty list", [], { ok: true, value: [] }],
  ["a list of nonsense", [{}, 7], { ok: false, why: "broken", status: 200 }],
  ["no list", { id: 1 }, { ok: false, why: "broken", status: 200 }],
])("reads %s", async (_, body, expected) => {
  scriptFetch(() => ({ body }));
  expect(await askBackend(address, readList(readIcon))).toEqual(expected);
});

it.each([
  ["nothing", "no connection" as const, { why: "unreachable" }],
  [
    "a refusal",
    { status: 400, body: { errorFeedbackKey: "InvalidEmail" } },
    { why: "refused", status: 400, key: "InvalidEmail" },
  ],
  [
    "a refusal in plain words",
    { status: 400, body: "Nothing was said" },
    { why: "refused", status: 400, words: "Nothing was said" },
  ],
  ["a refusal without words", { status: 404 }, { why: "refused", status: 404 }],
  ["too many requests", { status: 429, body: {} }, { why: "broken", status: 429 }],
  ["a failing server", { status: 503 }, { why: "broken", status: 503 }],
  ["a guest network's page", page, { why: "broken", status: 200 }],
  ["a guest network's refusal", { ...page, status: 403 }, { why: "broken", status: 403 }],
  [
    "the backend's own page",
    { ...page, status: 404 },
    { why: "refused", status: 404, words: page.body },
  ],
  [
    "a refused sign-in with its reason inside",
    { status: 401, body: { success: false, authResult: { errorFeedbackKey: "UserNotFound" } } },
    { why: "refused", status: 401, key: "UserNotFound" },
  ],
])("tells what %s means", async (_, answer, expected) => {
  scriptFetch(() => answer);
  const asked = [askBackend(address, readNothing), askBackend(address, readRecord(readIcon))];
  for (const failure of await Promise.all(asked))
    expect(failure).toEqual({ ok: false, ...expected });
});
