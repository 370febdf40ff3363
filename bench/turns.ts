import type { Page } from "@playwright/test";
import { Control } from "../e2e/fixtures";
import { type Microphone, sentence, silence } from "../e2e/microphone";
import { median, repeat } from "./figures";
import { settle } from "./returningUser";

/** Times in the page's own time. */
interface Turn {
  clickedAt: number;
  microphoneClosedAt: number;
  /** The hub has received all sound. */
  soundSentAt: number;
  /** The hub's last final text has arrived. */
  writtenAt: number;
  soundsAt: number[];
}
type TurnWindow = Window & { turn: Turn };

/** The usual time of a translation in a mobile network. */
const TRANSLATION_MS = 300;

/** Records when a turn ended, when its text was complete, and when sounds started. */
export const watchTurns = (page: Page): Promise<unknown> =>
  page.addInitScript(() => {
    const turn: Turn = {
      clickedAt: 0,
      microphoneClosedAt: 0,
      soundSentAt: 0,
      writtenAt: 0,
      soundsAt: [],
    };
    (window as unknown as TurnWindow).turn = turn;
    window.addEventListener("click", ({ timeStamp }) => (turn.clickedAt = timeStamp), true);
    const { start } = AudioBufferSourceNode.prototype;
    AudioBufferSourceNode.prototype.start = function (...when) {
      turn.soundsAt.push(performance.now());
      return start.apply(this, when);
    };
    const { stop } = MediaStreamTrack.prototype;
    MediaStreamTrack.prototype.stop = function () {
      turn.microphoneClosedAt = performance.now();
      return stop.call(this);
    };
    window.WebSocket = class extends WebSocket {
      constructor(...address: ConstructorParameters<typeof WebSocket>) {
        super(...address);
        this.addEventListener("message", ({ data }) => {
          if (String(data).includes('"RecognizedSpeech"')) turn.writtenAt = performance.now();
        });
      }
      override send(data: Parameters<WebSocket["send"]>[0]) {
        if (String(data).includes('"type":3')) turn.soundSentAt = performance.now();
        super.send(data);
      }
    };
  });

/**
 * Translates and speaks one turn. Gives the milliseconds between its end and its sound, without the time spent
 * waiting for the server or the hub.
 */
async function measureTurn(
  page: Page,
  app: string,
  end: () => Promise<unknown>,
  endsAt: "clickedAt" | "microphoneClosedAt" = "clickedAt",
): Promise<number> {
  await new Control(app).next({
    path: "/api/live-translation/translate",
    delayMs: TRANSLATION_MS,
  });
  // The browser records no more than 250 requests.
  await page.evaluate(() => performance.clearResourceTimings());
  await end();
  const heard = await page.waitForFunction((endsAt) => {
    const { turn } = window as unknown as TurnWindow;
    const asked = (performance.getEntriesByType("resource") as PerformanceResourceTiming[])
      .filter(({ startTime }) => startTime >= turn[endsAt])
      .filter(({ name }) => name.includes("/api/live-translation/"));
    // The entry appears when the request ends, long after the speech has started.
    const speech = asked.find(({ name }) => name.includes("text-to-speech"));
    const heardAt = speech && turn.soundsAt.find((time) => time >= speech.responseStart);
    if (!speech || !heardAt) return undefined;
    const texts = asked.filter((entry) => entry !== speech);
    const translating =
      Math.max(...texts.map(({ responseEnd }) => responseEnd)) -
      Math.min(...texts.map(({ startTime }) => startTime));
    const speaking = speech.responseStart - speech.startTime;
    const writing = Math.max(0, turn.writtenAt - turn.soundSentAt);
    return { added: heardAt - turn[endsAt] - writing - translating - speaking };
  }, endsAt);
  return (await heard.jsonValue())!.added;
}

async function openLiveTranslate(page: Page, app: string): Promise<void> {
  await page.goto(`${app}/live-translate`);
  await settle(page);
}

/** The first turns load what the others use, so they don't count. */
const usual = (added: number[]) => median(added.slice(2));

export async function measureTypedTurns(page: Page, app: string): Promise<number> {
  await openLiveTranslate(page, app);
  const driver = page.getByTestId("live-translate-driver");
  await driver.click();
  const added = await repeat(9, async (run) => {
    if (run > 0) await driver.last().getByRole("button", { name: "New translation" }).click();
    await page.getByRole("textbox").last().fill(`This is turn number ${run}.`);
    return measureTurn(page, app, () => page.getByTestId("live-translate-submit").last().click());
  });
  return usual(added);
}

/** Ended by a press once all words are shown, or by the following silence. */
export async function measureSpokenTurns(page: Page, app: string, microphone: Microphone) {
  await openLiveTranslate(page, app);
  const speak = async (run: number) => {
    const text = `This is spoken turn ${run}.`;
    await microphone.hears(silence(300), sentence(text));
    await page.getByTestId("microphone-driver").last().click();
    await page.getByText(text).last().waitFor();
  };
  const stopped = await repeat(9, async (run) => {
    await speak(run);
    return measureTurn(page, app, () => page.getByTestId("microphone-stop").click());
  });
  const silent = await repeat(7, async (run) => {
    // The speech of a text that was translated before comes from the device.
    await speak(run + stopped.length);
    return measureTurn(page, app, async () => {}, "microphoneClosedAt");
  });
  return { stopped: usual(stopped), silent: usual(silent) };
}
