import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { chromium, type Page } from "@playwright/test";
import { Control } from "../e2e/fixtures";
import { Microphone } from "../e2e/microphone";
import { signIn } from "../e2e/signIn";
import { savedTexts } from "../e2e/storedSession";
import { extraPhrases as extraPhrasesOf } from "../server/content/extraPhrases";
import { startTestServer } from "../server/testClient";
import { firstScreen } from "./firstScreen";

/** A real backend has hundreds of languages. */
const MORE_LANGUAGES = 250;
const PATIENT_LANGUAGES = ["de-DE", "fr-FR"];

/** An area with all generated phrases in one list. */
const ALL_PHRASES = 9000;
export const allPhrasesAddress = `/library/content-group-area?contentGroupId=${ALL_PHRASES}`;

/** The app has loaded a language when it sends no more requests. */
export const settle = (page: Page) => page.waitForLoadState("networkidle");

export interface ReturningUser {
  page: Page;
  origin: string;
  savedMegabytes: number;
  microphone: Microphone;
  leave(): Promise<void>;
}

/** Signs in, uses four languages and lets the app save them, as on a device that is used every day. */
export async function prepareReturningUser(
  webRoot: string,
  extraPhrases: number,
): Promise<ReturningUser> {
  const server = await startTestServer({ webRoot, extraPhrases });
  const all = { verifiedPhrases: true, transcription: true, machineVoice: true };
  for (let n = 0; n < MORE_LANGUAGES; n++) {
    const code = String.fromCharCode(97 + (n % 26), 97 + Math.floor(n / 26));
    await server.send(`PATCH /_control/records/languages/${1000 + n}`, {
      body: {
        languageCode: `${code}-ZZ`,
        localized: true,
        capabilities: { ...all, machineTranslation: true, smartSearch: false },
      },
    });
  }

  await server.send(`PATCH /_control/records/contentGroups/${ALL_PHRASES}`, {
    body: {
      type: "Area",
      displayName: "All complaints in one list",
      sections: [{ childGroupIds: [], labelIds: extraPhrasesOf(extraPhrases).map(({ id }) => id) }],
    },
  });

  const profile = mkdtempSync(path.join(tmpdir(), "lumaro-bench-"));
  process.once("exit", () => rmSync(profile, { recursive: true, force: true }));
  const microphoneFile = path.join(profile, "microphone.wav");
  const browser = await chromium.launchPersistentContext(profile, {
    executablePath: process.env.CHROMIUM,
    baseURL: server.origin,
    viewport: { width: 390, height: 844 },
    locale: "en-US",
    args: [
      "--use-fake-device-for-media-stream",
      "--use-fake-ui-for-media-stream",
      `--use-file-for-fake-audio-capture=${microphoneFile}%noloop`,
      "--disable-background-networking",
      "--disable-component-update",
      "--no-first-run",
    ],
  });
  // The loader of these files wraps functions with this helper, also those that run in the page.
  await browser.addInitScript("globalThis.__name = (named) => named");
  const page = browser.pages()[0] ?? (await browser.newPage());
  await signIn(page, "bo@clinic.example");
  await firstScreen(page);
  await page.goto("/library");
  for (const culture of PATIENT_LANGUAGES) {
    await openPatientLanguages(page);
    await choosePatientLanguage(page, culture);
  }
  await settle(page);
  // Leaving the page saves what isn't saved yet.
  await page.goto("/pages/about");
  const saved = await savedTexts(page);
  const length = Object.values(saved).reduce((sum, text) => sum + text.length, 0);

  return {
    page,
    origin: server.origin,
    savedMegabytes: length / 1e6,
    microphone: new Microphone(microphoneFile, new Control(server.origin)),
    async leave() {
      await browser.close();
      await server.close();
    },
  };
}

/** Opens the language list from the header of the library, which then shows the chosen language. */
export async function openPatientLanguages(page: Page): Promise<void> {
  await page.getByRole("button", { name: /Spanish|German|French/ }).click();
  await page.getByTestId("language-search").waitFor();
  await settle(page);
}

/** Selects a language in the open list. */
export async function choosePatientLanguage(page: Page, culture: string): Promise<void> {
  const name = new Intl.DisplayNames("en-US", { type: "language" }).of(culture.slice(0, 2))!;
  await page.getByTestId("language-search").fill(name);
  await page.getByTestId(`language-option-${culture}`).first().click();
  await page.getByTestId("language-search").waitFor({ state: "hidden" });
}
