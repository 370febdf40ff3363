import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { chromium, type Page } from "@playwright/test";
import { Control } from "../e2e/fixtures";
import { Microphone, sentence, silence } from "../e2e/microphone";
import { signIn } from "../e2e/signIn";
import { startTestServer } from "../server/testClient";
import { median, repeat } from "./figures";

/** The times of the newest turn, in the page's own time. */
interface Turn {
  endedAt: number;
  /** The hub was told that the turn has ended. */
  toldAt: number;
  /** The first speech has arrived. */
  speechAt: number;
  soundAt: number;
}
type LabWindow = Window & { turn: Turn };

const TURNS = 9;

const watchLab = (page: Page): Promise<unknown> =>
  page.addInitScript(() => {
    const turn: Turn = { endedAt: 0, toldAt: 0, speechAt: 0, soundAt: 0 };
    (window as unknown as LabWindow).turn = turn;
    const { start } = AudioBufferSourceNode.prototype;
    AudioBufferSourceNode.prototype.start = function (...when) {
      if (turn.endedAt > 0) turn.soundAt ||= performance.now();
      return start.apply(this, when);
    };
    window.WebSocket = class extends WebSocket {
      constructor(...address: ConstructorParameters<typeof WebSocket>) {
        super(...address);
        this.addEventListener("message", ({ data }) => {
          if (String(data).includes('"type":"audio"')) turn.speechAt ||= performance.now();
        });
      }
      override send(data: Parameters<WebSocket["send"]>[0]) {
        if (String(data).includes('"inputPaused"')) turn.toldAt = performance.now();
        super.send(data);
      }
    };
  });

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

/** Milliseconds from the press that ends a spoken turn to the first sound of its translation. */
async function measureTurns(page: Page, microphone: Microphone, isOnline: boolean) {
  const added = await repeat(TURNS, async (run) => {
    // The speech of a sentence that was translated before would come from the cache.
    await microphone.hears(silence(300), sentence(`Where does it hurt ${run}`));
    await button(page, "Speak English").click();
    await page.getByTestId("lab-conversation-bubble").waitFor();
    await page.evaluate(() => {
      const { turn } = window as unknown as LabWindow;
      Object.assign(turn, { endedAt: 0, toldAt: 0, speechAt: 0, soundAt: 0 });
      const end = ({ timeStamp }: Event) => (turn.endedAt = timeStamp);
      window.addEventListener("click", end, { capture: true, once: true });
    });
    await button(page, "Finish speaking English").click();
    const heard = await page.waitForFunction(() => {
      const { turn } = window as unknown as LabWindow;
      return turn.soundAt > 0 && turn;
    });
    const { endedAt, toldAt, speechAt, soundAt } = (await heard.jsonValue()) as Turn;
    await button(page, "Clear conversation").click();
    await button(page, "Start").and(page.locator(":enabled")).waitFor();
    // An earlier press would count as the second half of a double press.
    await page.waitForTimeout(400);
    // The hub may have completed the sentence before the press.
    return soundAt - endedAt - (isOnline ? Math.max(0, speechAt - toldAt) : 0);
  });
  return median(added.slice(2));
}

/**
 * Online, without the time that the hub takes, and on the device, with the engine that browsers use instead of a
 * phone's.
 */
export async function measureLabTurns(webRoot: string) {
  const server = await startTestServer({ webRoot });
  const folder = mkdtempSync(path.join(tmpdir(), "lumaro-lab-"));
  const sound = path.join(folder, "microphone.wav");
  const control = new Control(server.origin);
  const microphone = new Microphone(sound, control);
  await microphone.hears();
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM,
    args: [
      "--use-fake-device-for-media-stream",
      "--use-fake-ui-for-media-stream",
      "--autoplay-policy=no-user-gesture-required",
      `--use-file-for-fake-audio-capture=${sound}%noloop`,
    ],
  });
  try {
    const page = await browser.newPage({ baseURL: server.origin, locale: "en-US" });
    await page.addInitScript("globalThis.__name = (named) => named");
    await watchLab(page);
    await control.flags({ feature_linguistic_pipeline_lab: true });
    await signIn(page, "bo@clinic.example");
    await page.getByRole("navigation").getByRole("button", { name: "Lab" }).click();
    const online = await measureTurns(page, microphone, true);
    await button(page, "Online mode").click();
    await button(page, "Offline models").click();
    await button(page, "Download missing models (3)").click();
    await button(page, "Download missing models (0)").waitFor({ timeout: 120_000 });
    await button(page, "Go back").click();
    await button(page, "Start").and(page.locator(":enabled")).waitFor();
    return { online, offline: await measureTurns(page, microphone, false) };
  } finally {
    await browser.close();
    await server.close();
    rmSync(folder, { recursive: true });
  }
}
