import { mkdirSync, mkdtempSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { expect, it } from "vitest";
import { findImportCircle } from "./importCircles.mjs";

const modern = "Object.defineProperty(e,'__esModule',{value:!0});";
const define = (id: number, code: string, needed: string) =>
  `__d(function(g,r,i,a,m,e,d){${code}},${id},${needed});`;

it.each([
  [
    "a line",
    [
      [1, modern, "[2]"],
      [2, modern, "[3]"],
      [3, modern, "[]"],
    ],
    false,
  ],
  [
    "a circle",
    [
      [1, modern, "[2]"],
      [2, modern, "[3]"],
      [3, modern, "[1]"],
    ],
    true,
  ],
  [
    "a circle of the old form",
    [
      [1, "m.exports=r(d[0])", "[2]"],
      [2, "m.exports=r(d[0])", "[1]"],
    ],
    false,
  ],
  [
    "a circle through import()",
    [
      [1, `${modern}r(d[1])(d[0],d.paths)`, '{"0":2,"1":3,"paths":{"2":"/x.js"}}'],
      [2, modern, "[1]"],
      [3, "", "[]"],
    ],
    false,
  ],
] as [string, [number, string, string][], boolean][])("looks at %s", (_, modules, isCircle) => {
  const folder = mkdtempSync(path.join(tmpdir(), "lumaro-circles-"));
  const scripts = path.join(folder, "_expo/static/js/web");
  mkdirSync(scripts, { recursive: true });
  writeFileSync(path.join(scripts, "index.js"), modules.map((one) => define(...one)).join("\n"));
  expect(findImportCircle(folder) !== null).toBe(isCircle);
});
