import type { Page } from "@playwright/test";
import { Control } from "../e2e/fixtures";
import { findStore, type StoreWindow } from "./appStore";
import { longestBlock } from "./blockedTime";
import { median } from "./figures";
import { settle } from "./returningUser";

/** The times of the newest turn, in the page's own time. */
interface Turn {
  requestedAt: number;
  soundsAt: number[];
}
type ConversationWindow = Window & { heard: Turn };

const SPOKEN_TURNS = 9;
export const LONG_CONVERSATION = 300;
/** After these turns everything that a conversation needs is loaded. */
const WARM_TURNS = 20;

/** Records when the hub requests a playback, and when sounds start. */
export const watchConversation = (page: Page): Promise<unknown> =>
  page.addInitScript(() => {
    const heard: Turn = { requestedAt: 0, soundsAt: [] };
    (window as unknown as ConversationWindow).heard = heard;
    const { start } = AudioBufferSourceNode.prototype;
    AudioBufferSourceNode.prototype.start = function (...when) {
      heard.soundsAt.push(performance.now());
      return start.apply(this, when);
    };
    window.WebSocket = class extends WebSocket {
      constructor(...address: ConstructorParameters<typeof WebSocket>) {
        super(...address);
        this.addEventListener("message", ({ data }) => {
          if (String(data).includes('"HandsFreePlaybackRequested"'))
            heard.requestedAt = performance.now();
        });
      }
    };
  });

/** Sends turns from the local hub without any speech. */
class TalkingHub {
  #sequence = 0;
  constructor(private readonly control: Control) {}

  tell(target: string, details: object): Promise<void> {
    this.#sequence += 1;
    const place = { sessionId: "bench", streamId: 1, sequence: this.#sequence };
    return this.control.hub("hands-free", "send", {
      target,
      arguments: [{ ...place, ...details }],
    });
  }

  /** Staff and patient take turns, and each sentence grows before it is final. */
  async say(run: number): Promise<string> {
    const isStaff = run % 2 === 0;
    const [languageCode, translated] = isStaff ? ["en-US", "fr"] : ["fr-FR", "en"];
    const voice = { languageCode, speakerId: isStaff ? "Guest-1" : "Guest-2" };
    const words = `This is sentence number ${run} of a long conversation.`.split(" ");
    for (const length of [3, 6, words.length]) {
      const text = words.slice(0, length).join(" ");
      const translations = { [translated]: text };
      await this.tell("HandsFreeRecognizing", { ...voice, text, translations });
    }
    const turnId = `turn ${run}`;
    const text = words.join(" ");
    const speaker = isStaff ? "driver" : "responder";
    await this.tell("HandsFreeTurnFinalized", {
      ...voice,
      turnId,
      speaker,
      sourceText: text,
      translatedText: text,
    });
    return turnId;
  }
}

const listens = (page: Page) => page.getByTestId("hands-free-listening").waitFor();

async function openConversation(page: Page, app: string, autoplay: boolean): Promise<TalkingHub> {
  await page.goto(`${app}/live-translate`);
  const handsFree = page.getByRole("button", { name: "Hands-free" });
  await handsFree.first().waitFor();
  await settle(page);
  await findStore(page);
  await page.evaluate((isOn) => {
    const { appStore } = window as unknown as StoreWindow;
    appStore.dispatch({ type: "settings/setHandsFreeIntroPopupShown", payload: true });
    appStore.dispatch({ type: "settings/setAutoplayHandsFree", payload: isOn });
  }, autoplay);
  await handsFree.first().click();
  await handsFree.last().click();
  await listens(page);
  return new TalkingHub(new Control(app));
}

/** Milliseconds from the hub's request to the first sound, without the time that the speech takes to load. */
export async function measureConversationTurns(page: Page, app: string): Promise<number> {
  const hub = await openConversation(page, app, true);
  const added: number[] = [];
  for (let run = 0; run < SPOKEN_TURNS; run += 1) {
    const turnId = await hub.say(run);
    // The cue has ended by then, as in every real conversation.
    await page.waitForTimeout(400);
    await page.evaluate(() => performance.clearResourceTimings());
    await hub.tell("HandsFreePlaybackRequested", {
      turnId,
      audioId: `sound ${run}`,
      audioSource: "client_tts_required",
    });
    const heard = await page.waitForFunction(() => {
      const { requestedAt, soundsAt } = (window as unknown as ConversationWindow).heard;
      const speech = (performance.getEntriesByType("resource") as PerformanceResourceTiming[]).find(
        ({ name }) => name.includes("text-to-speech"),
      );
      const heardAt = speech && soundsAt.find((time) => time >= speech.responseStart);
      return heardAt && heardAt - requestedAt - (speech.responseStart - speech.startTime);
    });
    added.push((await heard.jsonValue()) as number);
    await listens(page);
  }
  return median(added.slice(2));
}

/** The longest blocked time in the last turns of a long conversation, and the growth of its memory. */
export async function measureLongConversation(page: Page, app: string) {
  const hub = await openConversation(page, app, false);
  const devtools = await page.context().newCDPSession(page);
  const usedMegabytes = async () => {
    await devtools.send("HeapProfiler.collectGarbage");
    return (await devtools.send("Runtime.getHeapUsage")).usedSize / 1e6;
  };
  const talk = async (from: number, to: number) => {
    for (let run = from; run < to; run += 1) await hub.say(run);
  };
  await talk(0, WARM_TURNS);
  const early = await usedMegabytes();
  const firstBlock = await longestBlock(page, () => talk(WARM_TURNS, 2 * WARM_TURNS));
  await talk(2 * WARM_TURNS, LONG_CONVERSATION - WARM_TURNS);
  const lastBlock = await longestBlock(page, () =>
    talk(LONG_CONVERSATION - WARM_TURNS, LONG_CONVERSATION),
  );
  const late = await usedMegabytes();
  await page
    .getByText(`number ${LONG_CONVERSATION - 1} of`)
    .first()
    .waitFor();
  return { firstBlock, lastBlock, early, late };
}
