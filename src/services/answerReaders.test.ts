import { expect, it } from "vitest";
import {
  readBytes,
  readCulture,
  readDate,
  readList,
  readNothing,
  readRecord,
  readText,
} from "./answerReaders";

const html = { headers: { "Content-Type": "text/html" } };

it("reads texts, records and empty responses that are declared as HTML", async () => {
  expect(await readText(new Response("https://sounds.test/a", html))).toBe("https://sounds.test/a");
  expect(await readRecord()(new Response('{"id":1}', html))).toEqual({ id: 1 });
  await readNothing(new Response("", html));
  await readNothing(new Response("Done", html));
  await expect(readNothing(new Response("\n<html>", html))).rejects.toThrow("page");
  await expect(readText(new Response("<!DOCTYPE html>"))).rejects.toThrow("page");
  await expect(readBytes(new Response("<!DOCTYPE html>"))).rejects.toThrow("page");
});

it("treats null fields as missing", async () => {
  const body = JSON.stringify([{ id: 1, packages: null, inner: { text: "null", image: null } }]);
  const [record] = await readList()(new Response(body));
  expect(record).toStrictEqual({ id: 1, inner: { text: "null" } });
});

it("reads a response without content as an empty list or record", async () => {
  const nothing = () => new Response(null, { status: 204 });
  expect(await readList()(nothing())).toEqual([]);
  expect(await readRecord()(nothing())).toEqual({});
});

it.each([
  ["2026-03-05T09:00:00Z", "2026-03-05T09:00:00.000Z"],
  ["2026-03-05T09:00:00.1234567", "2026-03-05T09:00:00.123Z"],
  ["2026-03-05T10:00:00.5+01:00", "2026-03-05T09:00:00.500Z"],
  ["2026-03-05T04:00:00-05:00", "2026-03-05T09:00:00.000Z"],
  ["2026-03-05", "2026-03-05T00:00:00.000Z"],
  ["soon", undefined],
  [undefined, undefined],
])("reads the date %s as %s", (text, date) => {
  expect(readDate(text)).toBe(date);
});

it.each([
  ["en-us", "en-US"],
  ["ZH-hant-tw", "zh-Hant-TW"],
  ["es-419", "es-419"],
  ["", undefined],
  ["constructor", undefined],
])("reads the culture %s as %s", (name, culture) => {
  expect(readCulture(new Response("", { headers: { "Content-Language": name } }))).toBe(culture);
});
