import { createHash } from "node:crypto";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { chromium, type Locator } from "@playwright/test";
import { Control } from "../e2e/fixtures";
import { openRoute } from "../e2e/openRoute";
import { signIn } from "../e2e/signIn";
import { startTestServer } from "../server/testClient";
import { longestBlock } from "./blockedTime";
import { median, repeat } from "./figures";

/** Serves one large file to any page. */
async function serveFile(file: Buffer) {
  const server = createServer((_request, response) => {
    response.setHeader("Access-Control-Allow-Origin", "*");
    response.end(file);
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const { port } = server.address() as AddressInfo;
  return { address: `http://127.0.0.1:${port}/large`, close: () => server.close() };
}

interface Artifact {
  url: string;
  bytes: number;
  sha256: string;
}

/** Local builds have small models only, so this gives the button's model a file of realistic size. */
const enlargeModel = (button: Locator, file: Artifact) =>
  button.evaluate((element, large) => {
    type Fiber = { return?: Fiber; memoizedProps?: { model?: { artifacts: Artifact[] } } };
    const views = element as unknown as Record<string, Fiber>;
    let fiber = views[Object.keys(views).find((key) => key.startsWith("__reactFiber"))!];
    while (fiber && !fiber.memoizedProps?.model) fiber = fiber.return;
    Object.assign(fiber!.memoizedProps!.model!.artifacts[0]!, large);
  }, file);

/**
 * The longest time for which the phone app is blocked while a model is checked. The download isn't measured: the
 * browser copies all received data to Playwright, which takes longer than the app's own work.
 */
export async function measureModelCheck(webRoot: string, megabytes: number): Promise<number> {
  const server = await startTestServer({ webRoot });
  const file = Buffer.alloc(megabytes * 1e6, "speech");
  const { address, close } = await serveFile(file);
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  try {
    // The app's content security policy would block the file.
    const page = await browser.newPage({
      baseURL: server.origin,
      locale: "en-US",
      bypassCSP: true,
    });
    await page.addInitScript("globalThis.__name = (named) => named");
    await new Control(server.origin).flags({ feature_linguistic_pipeline_lab: true });
    await signIn(page, "bo@clinic.example");
    await page.getByTestId("side-menu-button").first().waitFor();
    await openRoute(page, "GlobalLabModels");
    const button = (name: RegExp) => page.getByRole("button", { name });
    const sha256 = createHash("sha256").update(file).digest("hex");
    const large = { url: address, bytes: file.length, sha256 };
    await enlargeModel(button(/^Download: SMaLL/), large);
    const stretches = await repeat(3, async () => {
      await button(/^Download: SMaLL/).click();
      await page.getByText("100%").waitFor({ timeout: 120_000 });
      const stretch = await longestBlock(page, () =>
        button(/^Remove: SMaLL/).waitFor({ timeout: 120_000 }),
      );
      await button(/^Remove: SMaLL/).click();
      await button(/^Download: SMaLL/).waitFor();
      // An earlier press would count as the second half of a double press.
      await page.waitForTimeout(400);
      return stretch;
    });
    return median(stretches);
  } finally {
    await browser.close();
    close();
    await server.close();
  }
}
