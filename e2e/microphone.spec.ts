/*
 * Checks that sound from the browser's fake microphone reaches the transcription hub and comes
 * back as text. The test first sets what the microphone hears, then listen opens it, streams for a
 * fixed time and returns the texts. The order matters, as the sound has to be in place before the
 * microphone is opened.
 */
import { type Page, expect, noise, sentence, silence, test } from "./microphone";
import { TestClient } from "./testClient";

/** Streams the microphone to the hub for a while, without the app's code, and returns the recognized texts. */
function listen(page: Page, token: string, ms: number): Promise<string[]> {
  return page.evaluate(
    async ({ token, ms }) => {
      // oxlint-disable-next-line typescript/no-explicit-any
      const signalR = (window as any).signalR;
      const hub = new signalR.HubConnectionBuilder()
        .withUrl("/hubs/live-transcription", {
          accessTokenFactory: () => token,
          headers: { "Organization-Id": "1" },
        })
        .build();
      const texts: string[] = [];
      hub.on("RecognizingSpeech", () => {});
      hub.on("RecognizedSpeech", (text: string) => texts.push(text));
      await hub.start();
      const stream = new signalR.Subject();
      // The subject is passed as an argument of the call, which makes it an upload stream: later
      // calls of next send their blocks through it. The hub must be started before this.
      await hub.send("StreamAudioChunk", "en-US", 1, stream);
      const sound = await navigator.mediaDevices.getUserMedia({ audio: true });
      const context = new AudioContext({ sampleRate: 16_000 });
      const taps = context.createScriptProcessor(4096, 1, 1);
      taps.onaudioprocess = ({ inputBuffer }) => {
        const samples = inputBuffer.getChannelData(0);
        // One callback brings 4096 samples, 256 ms at 16,000 per second. Each float becomes a
        // 16-bit integer, for example 0.5 becomes 16383, so a block has 8192 bytes before base64.
        const pcm = new Uint8Array(Int16Array.from(samples, (sample) => sample * 32_767).buffer);
        stream.next(btoa(String.fromCharCode(...pcm)));
      };
      context.createMediaStreamSource(sound).connect(taps).connect(context.destination);
      await new Promise((resolve) => setTimeout(resolve, ms));
      for (const track of sound.getTracks()) track.stop();
      await context.close();
      await hub.stop();
      return texts;
    },
    { token, ms },
  );
}

test("the hub receives the sound of the microphone", async ({ page, control, microphone }) => {
  const token = await new TestClient(control.origin).signIn("anna@clinic.example");
  await page.goto("/pages/faq");
  await page.addScriptTag({ path: "node_modules/@microsoft/signalr/dist/browser/signalr.min.js" });

  await microphone.hears(
    silence(300),
    sentence("Where does it hurt?"),
    silence(800),
    sentence("Me duele la cabeza.", "es-ES"),
  );
  expect(await listen(page, token, 4500)).toEqual(["Where does it hurt?", "Me duele la cabeza."]);

  await microphone.hears(noise(1000, 100), noise(200));
  // Neither noise is a sentence, so hears has just sent an empty list of utterances, and this text
  // has to be set after it. Only the second noise, with the default loudness of 1000, is above the
  // limit of 260, hence one text.
  await control.utterances([{ text: "A loud noise" }]);
  expect(await listen(page, token, 3000)).toEqual(["A loud noise"]);
});
