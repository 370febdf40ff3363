// npm run lint: checks the linter's rules, and whether the React Compiler accepts the files changed since main.
import { spawnSync } from "node:child_process";
import { existsSync } from "node:fs";
import path from "node:path";
import { transformFileAsync } from "@babel/core";
import { root } from "./setup.mjs";

const { status } = spawnSync(
  process.execPath,
  [path.join(root, "node_modules/oxlint/bin/oxlint"), "-c", "oxlint.config.mjs", "--deny-warnings"],
  { cwd: root, stdio: "inherit" },
);

function changedSince(branch) {
  const git = (...args) => spawnSync("git", args, { cwd: root, encoding: "utf8" }).stdout ?? "";
  const base = git("merge-base", branch, "HEAD").trim();
  const names = `${git("diff", "--name-only", base || "HEAD")}${git("ls-files", "-o", "--exclude-standard")}`;
  return names
    .split("\n")
    .filter(
      (file) => /^src\/.*(?<!\.test|\.d)\.tsx?$/.test(file) && existsSync(path.join(root, file)),
    );
}

/** Whether the React Compiler accepts a file. The build also checks this, but takes longer. */
async function isCompiled(file) {
  try {
    await transformFileAsync(path.join(root, file), {
      babelrc: false,
      configFile: false,
      code: false,
      parserOpts: { plugins: file.endsWith("x") ? ["jsx", "typescript"] : ["typescript"] },
      plugins: [["babel-plugin-react-compiler", { panicThreshold: "all_errors" }]],
    });
    return true;
  } catch (error) {
    console.error(`The React Compiler can't take this:\n${error.message}\n`);
    return false;
  }
}

const results = await Promise.all(changedSince("main").map(isCompiled));
process.exit(status || (results.every(Boolean) ? 0 : 1));
