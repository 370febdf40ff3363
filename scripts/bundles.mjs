// Builds the Android and iOS bundles, which checks the phones' code without their SDKs.
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { buildEnvironment, exportBundle } from "./build.mjs";
import { say } from "./setup.mjs";

for (const platform of ["android", "ios"]) {
  const folder = mkdtempSync(path.join(tmpdir(), `lumaro-${platform}-`));
  exportBundle(platform, folder, buildEnvironment(platform));
  rmSync(folder, { recursive: true, force: true });
  say(`The ${platform} bundle builds.`);
}
