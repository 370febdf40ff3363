import { build } from "esbuild";
import { expect, type Page, test } from "./fixtures";
import type { devicePage } from "./pages/devicePage";
import { TestClient } from "./testClient";

type DeviceWindow = Window & { devicePage: typeof devicePage };

/** Opens a plain page of the server that holds the app's own microphone and playback code. */
async function openDevicePage(page: Page) {
  const { outputFiles } = await build({
    entryPoints: ["e2e/pages/devicePage.ts"],
    bundle: true,
    write: false,
    format: "esm",
    tsconfig: "tsconfig.json",
    resolveExtensions: [".web.ts", ".ts", ".js"],
    // Only for sounds that the app's bundler packs.
    external: ["expo-asset"],
  });
  await page.goto("/pages/about");
  await page.addScriptTag({ type: "module", content: outputFiles[0]!.text });
  await page.waitForFunction(() => "devicePage" in window);
}

test("speech from the microphone comes back as text, and a phrase is heard to its end", async ({
  page,
  control,
}) => {
  const client = new TestClient(control.origin);
  const token = await client.signIn("bo@clinic.example");
  const [organizationId] = await client.organizationIds();
  const address = await client.phraseSound(101, "es-ES");
  await control.utterances([{ text: "My left knee hurts." }]);
  await openDevicePage(page);

  const heard = await page.evaluate(
    ([bearer, organization]) =>
      (window as unknown as DeviceWindow).devicePage.transcribe(bearer, organization, "en-US"),
    [token, organizationId!] as const,
  );
  expect(heard.final).toBe("My left knee hurts.");
  expect(heard.partial).toContain("My left");

  // Browsers can't put headers on the socket itself, so the organization has to come before it.
  const [negotiation] = await control.requests("POST", "/hubs/live-transcription/negotiate");
  expect(negotiation?.headers).toMatchObject({
    "organization-id": String(organizationId),
    authorization: `Bearer ${token}`,
  });

  const duration = await page.evaluate(
    (sound) => (window as unknown as DeviceWindow).devicePage.playToEnd(sound),
    address,
  );
  // The server's test recordings last 800 ms.
  expect(duration).toBeGreaterThan(600);
});

test("a conversation listens on while it speaks, and not while it gives a cue or mustn't", async ({
  page,
  control,
}) => {
  const client = new TestClient(control.origin);
  await client.signIn("bo@clinic.example");
  const address = await client.phraseSound(101, "es-ES");
  await openDevicePage(page);
  await page.mouse.click(1, 1);
  const { silent, cue, recording, suppressed } = await page.evaluate(
    (sound) => (window as unknown as DeviceWindow).devicePage.converse(sound),
    address,
  );
  expect(Math.min(silent!, recording!)).toBeGreaterThan(0);
  expect([cue, suppressed]).toEqual([0, 0]);
});
