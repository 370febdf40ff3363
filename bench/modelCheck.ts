import { createHash } from "node:crypto";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { chromium, type Page } from "@playwright/test";
import { Control } from "../e2e/fixtures";
import { openRoute } from "../e2e/openRoute";
import { signIn } from "../e2e/signIn";
import { startTestServer } from "../server/testClient";
import { longestBlock } from "./blockedTime";
import { median, repeat } from "./figures";

/** Sends one large file to any page. */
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

/** Local builds have small models only: one of them gets a file of a real one's size. */
const enlargeModel = (page: Page, modelId: string, file: Artifact) =>
  page.evaluate(
    ([id, large]) => {
      type Model = { id: string; artifacts: Artifact[] };
      type Fiber = { child?: Fiber; sibling?: Fiber; memoizedProps?: { model?: Model } };
      const root = document.getElementById("root") as unknown as Record<string, Fiber>;
      const waiting = [root[Object.keys(root).find((key) => key.startsWith("__reactContainer"))!]!];
      for (let fiber = waiting.pop(); fiber; fiber = waiting.pop()) {
        const model = fiber.memoizedProps?.model;
        if (model?.id === id) return void Object.assign(model.artifacts[0]!, large);
        if (fiber.sibling) waiting.push(fiber.sibling);
        if (fiber.child) waiting.push(fiber.child);
      }
      throw new Error("The model is not where it was.");
    },
    [modelId, file] as const,
  );

const RUNS = 5;

/** The longest time for which the phone app's screen stands still while a part of so much arrives and is checked. */
export async function measureModelCheck(webRoot: string, megabytes: number): Promise<number> {
  const server = await startTestServer({ webRoot });
  const file = Buffer.alloc((megabytes * 1e6) / RUNS, "speech");
  const { address, close } = await serveFile(file);
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  try {
    const page = await browser.newPage({ baseURL: server.origin, locale: "en-US" });
    await page.addInitScript("globalThis.__name = (named) => named");
    await new Control(server.origin).flags({ feature_linguistic_pipeline_lab: true });
    await signIn(page, "bo@clinic.example");
    await page.getByTestId("side-menu-button").first().waitFor();
    await openRoute(page, "GlobalLabModels");
    const button = (name: RegExp) => page.getByRole("button", { name });
    await button(/^Download: SMaLL/).waitFor();
    const sha256 = createHash("sha256").update(file).digest("hex");
    await enlargeModel(page, "small100-int8-litert", { url: address, bytes: file.length, sha256 });
    const stretches = await repeat(RUNS, async () => {
      const stretch = await longestBlock(page, async () => {
        await button(/^Download: SMaLL/).click();
        await button(/^Remove: SMaLL/).waitFor({ timeout: 60_000 });
      });
      await button(/^Remove: SMaLL/).click();
      await button(/^Download: SMaLL/).waitFor();
      return stretch;
    });
    return median(stretches);
  } finally {
    await browser.close();
    close();
    await server.close();
  }
}
