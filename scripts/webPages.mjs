// Adds what the bundler's web export lacks: it loads later screens' code later, and has a policy that only lets the
// app's own code run.
import { createHash } from "node:crypto";
import { copyFileSync, readFileSync, readdirSync, writeFileSync } from "node:fs";
import path from "node:path";

const scripts = "/_expo/static/js/web/";

/**
 * Puts a digest into the name of the microphone's code. Browsers then cache it, and the microphone opens without a
 * request.
 */
function placeMicrophoneCode(folder) {
  const given = path.join(folder, "microphone.js");
  const digest = createHash("sha256").update(readFileSync(given)).digest("hex").slice(0, 32);
  const address = `${scripts}microphone-${digest}.js`;
  copyFileSync(given, path.join(folder, address));
  return address;
}

/**
 * The bundler's page loads the code that late parts share at once. Instead, `src/navigation/sharedCodeFirst.js` loads
 * it before the first of them. The page loads all late parts once the app is shown, so that screens also open when the
 * network has failed.
 */
function postponeLaterCode(folder) {
  const page = path.join(folder, "index.html");
  const microphone = JSON.stringify(placeMicrophoneCode(folder));
  const html = readFileSync(page, "utf8").replace(
    /<script src="([^"]*\/__common-[^"]*)" defer><\/script>/,
    (_, shared) =>
      `<script>window.sharedCode = ${JSON.stringify(shared)}; window.microphoneCode = ${microphone};</script>`,
  );
  if (!html.includes(microphone)) throw new Error("The bundler's page has changed its scripts.");
  const later = readdirSync(path.join(folder, scripts))
    .filter((name) => name.endsWith(".js") && !html.includes(`src="${scripts}${name}"`))
    .map((name) => scripts + name);
  writeFileSync(path.join(folder, "later-code.json"), JSON.stringify(later));
  writeFileSync(page, html);
}

/** Only allows the app's own files and the present inline scripts of the page. */
function policyOf(html, settings) {
  const inline = [...html.matchAll(/<script>(.*?)<\/script>/gs)].map(
    ([, code]) => `'sha256-${createHash("sha256").update(code).digest("base64")}'`,
  );
  // Services without an address of their own are at the page's origin.
  const originOf = (address) => (address ? new URL(address).origin : "'self'");
  const hosts = [
    ...new Set([
      "'self'",
      originOf(settings.EXPO_PUBLIC_API_BASE_URL),
      originOf(settings.EXPO_PUBLIC_SEARCH_API_URL),
      originOf(settings.EXPO_PUBLIC_MODEL_DOWNLOAD_URL),
    ]),
    settings.EXPO_PUBLIC_WEB_HOSTS || "https:",
  ].join(" ");
  // Hubs may redirect to any of them.
  const sockets = (hosts.match(/(?<=^| )http\S+/g) ?? []).map((host) => host.replace("http", "ws"));
  return [
    "default-src 'self'",
    `script-src 'self' ${inline.join(" ")}`,
    // The web layer of React Native writes its styles into the page.
    "style-src 'self' 'unsafe-inline'",
    `connect-src ${hosts} ${sockets.join(" ")}`,
    `img-src ${hosts} data: blob:`,
    `media-src ${hosts} blob:`,
    "object-src 'none'",
    "frame-src 'none'",
    "base-uri 'none'",
    "form-action 'none'",
  ].join("; ");
}

function allowOwnCodeOnly(page, settings) {
  const html = readFileSync(page, "utf8");
  const start = '<meta charset="utf-8" />';
  if (!html.includes(start)) throw new Error(`${page} has no place for its policy.`);
  const policy = `<meta http-equiv="Content-Security-Policy" content="${policyOf(html, settings)}" />`;
  writeFileSync(
    page,
    html.replace(start, () => start + policy),
  );
}

/** The policy comes last, since it contains digests of the pages' scripts. */
export function finishWebPages(folder, settings) {
  postponeLaterCode(folder);
  for (const name of readdirSync(folder).filter((entry) => entry.endsWith(".html")))
    allowOwnCodeOnly(path.join(folder, name), settings);
}
