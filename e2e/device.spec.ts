/*
 * Checks microphone and playback code against real browser audio interfaces. Some tests bundle the
 * page module with esbuild, load it into a plain page and call it through window.devicePage;
 * others use the app itself. Where a device fault is needed, an init script replaces a browser
 * function, which must be registered before the page is opened. Functions given to evaluate run in
 * the browser, so they receive values from the test as arguments and return plain data.
 */
import { build } from "esbuild";
import { expect, type Page, test } from "./fixtures";
import type { devicePage } from "./pages/devicePage";
import { signIn } from "./signIn";
import { TestClient } from "./testClient";

/**
 * The import is for types alone; at run time the object comes from the bundle that openDevicePage
 * adds to the page.
 */
type DeviceWindow = Window & { devicePage: typeof devicePage };

/** Opens a plain page of the server with the app's own microphone and playback code. */
async function openDevicePage(page: Page) {
  // The bundle stays in memory. The order of the extensions matters: where a module has both a
  // .web.ts and a .ts file, the web version is taken.
  const { outputFiles } = await build({
    entryPoints: ["e2e/pages/devicePage.ts"],
    bundle: true,
    write: false,
    format: "esm",
    tsconfig: "tsconfig.json",
    resolveExtensions: [".web.ts", ".ts", ".js"],
    // Needed only for sounds that the app's bundler includes.
    external: ["expo-asset"],
  });
  // Loading a page of the server first gives the added script the server's origin, so its requests
  // go to the test server.
  await page.goto("/pages/about");
  await page.addScriptTag({ type: "module", content: outputFiles[0]!.text });
  // A module script runs asynchronously, so calls made before the property exists would fail.
  await page.waitForFunction(() => "devicePage" in window);
}

test("speech from the microphone comes back as text, and a phrase plays to its end", async ({
  page,
  control,
}) => {
  // This client signs in outside the browser, and its token is handed to the page below. The page
  // itself never goes through the sign-in screen.
  const client = new TestClient(control.origin);
  const token = await client.signIn("bo@clinic.example");
  const [organizationId] = await client.organizationIds();
  const address = await client.phraseSound(101, "es-ES");
  // Fixes what the server will recognize, so the expected text doesn't depend on the actual sound.
  await control.utterances([{ text: "My left knee hurts." }]);
  await openDevicePage(page);

  const heard = await page.evaluate(
    ([bearer, organization]) =>
      (window as unknown as DeviceWindow).devicePage.transcribe(bearer, organization, "en-US"),
    [token, organizationId!] as const,
  );
  expect(heard.final).toBe("My left knee hurts.");
  // A partial text has to arrive as well; a final text alone would not pass.
  expect(heard.partial).toContain("My left");

  // Browsers can't set headers on a socket, so the organization is sent with the request before it.
  const [negotiation] = await control.requests("POST", "/hubs/live-transcription/negotiate");
  expect(negotiation?.headers).toMatchObject({
    "organization-id": String(organizationId),
    authorization: `Bearer ${token}`,
  });

  // Resolves when the page reports the end of the sound. The limit of 600 leaves a margin of 200
  // ms below the recording's length.
  const duration = await page.evaluate(
    (sound) => (window as unknown as DeviceWindow).devicePage.playToEnd(sound),
    address,
  );
  // The server's test recordings last 800 ms.
  expect(duration).toBeGreaterThan(600);
});

test("a conversation notices a lost microphone, and reports a missing one", async ({ page }) => {
  await openDevicePage(page);
  // Browsers let a page play sound after a user has interacted with it; a click in the corner is
  // enough.
  await page.mouse.click(1, 1);
  const outcomes = await page.evaluate(() =>
    (window as unknown as DeviceWindow).devicePage.loseMicrophones(),
  );
  expect(outcomes).toEqual({
    unplugged: "back after 1",
    borrowed: "back after 1",
    inCall: "lost",
    inUse: "granted, taken",
  });
});

async function speakFirst(page: Page) {
  await signIn(page, "bo@clinic.example");
  await page.getByRole("navigation").getByRole("button", { name: "Live translate" }).click();
  await page.getByTestId("microphone-driver").click();
}

/** Some browsers don't reveal the state of the microphone permission. */
const forgetPermissions = () => {
  navigator.permissions.query = () => Promise.reject(new TypeError("microphone"));
};

test("a microphone that another app uses is reported", async ({ page }) => {
  await page.addInitScript(forgetPermissions);
  await page.addInitScript(() => {
    // An own property on the object hides the browser's method, so each request for the microphone
    // fails with the error of a device in use.
    navigator.mediaDevices.getUserMedia = () =>
      Promise.reject(new DOMException("in use", "NotReadableError"));
  });
  await speakFirst(page);
  await expect(page.getByRole("alertdialog")).toContainText("such as a call");
});

test("a microphone that is allowed after the user has left stays closed", async ({ page }) => {
  await page.addInitScript(forgetPermissions);
  // Holds back the answer to the permission question until the test calls allow(), and collects
  // the streams that are opened afterwards.
  await page.addInitScript(() => {
    const { mediaDevices } = navigator;
    // Bound to its object, because the browser's method throws when it is called without it.
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    const streams: MediaStream[] = [];
    let allow = () => {};
    // The promise runs its function at once, so allow already is the resolving function when it is
    // put on the window below.
    const allowed = new Promise<void>((resolve) => (allow = resolve));
    mediaDevices.getUserMedia = async (wanted) => {
      await allowed;
      streams.push(await open(wanted));
      return streams.at(-1)!;
    };
    Object.assign(window, { allow, streams });
  });
  await speakFirst(page);
  // Leaves the screen while the request is still pending; permission follows on the next line.
  await page.getByRole("navigation").getByRole("button", { name: "Phrases" }).click();
  await page.evaluate(() => (window as unknown as { allow(): void }).allow());
  // Gives the app time to receive the stream and close it.
  await page.waitForTimeout(1500);
  const states = await page.evaluate(() =>
    (window as unknown as { streams: MediaStream[] }).streams.map(({ active }) => active),
  );
  // One inactive stream is expected. An empty list would mean that the microphone was never
  // opened, and [true] that it was left on.
  expect(states).toEqual([false]);
});

test("speech plays again with the next press after a phone call has muted the page", async ({
  page,
}) => {
  await page.addInitScript(() => {
    const contexts: AudioContext[] = [];
    // The class expression reads the native AudioContext before the assignment replaces it, so it
    // doesn't extend itself.
    window.AudioContext = class extends AudioContext {
      constructor(options?: AudioContextOptions) {
        super(options);
        contexts.push(this);
      }
    };
    Object.assign(window, { contexts });
  });
  await openDevicePage(page);
  await page.mouse.click(1, 1);
  // Returns the state of each context in the order of creation, so the list shows both how many
  // there are and how they are.
  const countContexts = () =>
    page.evaluate(() => {
      const { contexts } = window as unknown as { contexts: AudioContext[] };
      return contexts.map(({ state }) => state);
    });
  await expect.poll(countContexts).toEqual(["running"]);
  await page.evaluate(() => {
    const [context] = (window as unknown as { contexts: AudioContext[] }).contexts;
    // The state is a getter on the prototype, so an own property hides it. The event then makes
    // the page read the pretended state.
    Object.defineProperty(context, "state", { value: "interrupted" });
    context!.dispatchEvent(new Event("statechange"));
  });
  await page.mouse.click(1, 1);
  // The interrupted context stays first in the list, and the press must have created a second one
  // that runs.
  await expect.poll(countContexts).toEqual(["interrupted", "running"]);
});

test("a conversation keeps listening during its own speech and cue, but not while it must not", async ({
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
  // The smallest value stands for all three: a single zero fails the test, and so does a missing
  // value, which makes the minimum NaN.
  expect(Math.min(silent!, cue!, recording!)).toBeGreaterThan(0);
  expect(suppressed).toBe(0);
});

test("every player reports a missing audio output", async ({ page }) => {
  // As in Firefox: an audio context never runs, and a sound fails after its start.
  await page.addInitScript(() => {
    // This promise never settles, so code that waits for the context to run needs another way to
    // notice the fault.
    AudioContext.prototype.resume = () => new Promise(() => {});
    navigator.mediaDevices.enumerateDevices = async () => [];
    // An ordinary function, because "this" must be the media element. It resolves first and fails
    // 50 ms later, so a successful start proves nothing.
    HTMLMediaElement.prototype.play = async function () {
      Object.defineProperty(this, "error", {
        value: { code: 3, message: "OnMediaSinkAudioError" },
      });
      setTimeout(() => this.dispatchEvent(new Event("error")), 50);
    };
  });
  await signIn(page, "bo@clinic.example");
  await page.getByRole("navigation").getByRole("button", { name: "Live translate" }).click();
  const alert = page.getByRole("alertdialog");
  // Closes the alert after reading it, so the next call can succeed only with a new alert.
  const tellsIt = async () => {
    await expect(alert).toContainText("no sound output", { timeout: 10_000 });
    await alert.getByRole("button", { name: "OK" }).click();
  };
  const driver = page.getByTestId("live-translate-driver").last();
  await driver.getByText("Type here").click();
  await page.getByRole("textbox").last().fill("Good morning to you.");
  await page.getByTestId("live-translate-submit").last().click();
  await tellsIt();
  // The second text goes through the form again after the first alert, and the microphone is tried
  // last.
  await driver.getByRole("button", { name: "New translation" }).click();
  await page.getByRole("textbox").last().fill("Where does it hurt?");
  await page.getByTestId("live-translate-submit").last().click();
  await tellsIt();
  await page.getByRole("button", { name: "Done" }).last().click();
  await page.getByTestId("microphone-driver").click();
  await tellsIt();
});
