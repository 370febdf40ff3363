// Looks for modules in a built web app that import each other in a circle.
import { readdirSync, readFileSync } from "node:fs";
import path from "node:path";

/** A module in the bundle: its code, its number, and the numbers of what it needs. */
const modulePattern = /^__d\(([\s\S]*?)\},(\d+),(\[[\d,]*\]|\{"[^\n]*\})\);$/gm;

function readModules(folder) {
  const modules = new Map();
  const scripts = path.join(folder, "_expo/static/js/web");
  for (const file of readdirSync(scripts)) {
    const text = readFileSync(path.join(scripts, file), "utf8");
    for (const [, code, id, list] of text.matchAll(modulePattern)) {
      const { paths: _paths, ...needed } = JSON.parse(list);
      // What comes by import() comes when everything else has been read.
      const later = new Set(
        Array.from(code.matchAll(/\(d\[(\d+)\],d\.paths/g), ([, place]) => place),
      );
      const imports = Object.entries(needed).flatMap(([place, other]) =>
        later.has(place) ? [] : [String(other)],
      );
      modules.set(id, { code, imports });
    }
  }
  return modules;
}

/** Gives the beginnings of the modules of one circle. Those in the old CommonJS form don't mind. */
export function findImportCircle(folder) {
  const modules = readModules(folder);
  if (modules.size === 0) throw new Error(`No modules found in ${folder}`);
  const done = new Set();
  const open = [];
  const visit = (id) => {
    const from = open.indexOf(id);
    if (from >= 0) {
      const circle = open.slice(from).map((one) => modules.get(one).code);
      return circle.some((code) => code.includes("__esModule"))
        ? circle.map((code) => code.slice(0, 300))
        : null;
    }
    if (done.has(id) || !modules.has(id)) return null;
    open.push(id);
    for (const other of modules.get(id).imports) {
      const circle = visit(other);
      if (circle) return circle;
    }
    open.pop();
    done.add(id);
    return null;
  };
  for (const id of modules.keys()) {
    const circle = visit(id);
    if (circle) return circle;
  }
  return null;
}
