/*
 * Checks translation, phrase matching, speech recognition and language detection over HTTP. The
 * server's answers are repeatable by default, and tests change them through the `/_control`
 * addresses. The reset before each test takes such changes back. Recordings are generated by
 * `wave`, where only the loudness decides whether they count as speech or silence.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { toWav } from "../../src/platform/pcm/wav";
import { type TestServer, startTestServer } from "../testClient";

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
beforeEach(() => server.reset());
afterAll(() => server.close());

/**
 * Sends as a user with translator rights, which most of these endpoints require.
 */
const send = (request: string, body: unknown) => server.send(request, { as: "lea", body });
const translate = async (text: string, query = "") =>
  (
    await send(`POST /api/live-translation/translate${query}`, {
      text,
      sourceLanguage: "en",
      targetLanguage: "es",
    })
  ).json;

/** Half a second of 16 kHz mono sound, quiet or loud. */
function wave(loudness: number): Buffer {
  // 8000 samples at 16,000 per second are half a second. The sign alternates, so 8000 gives -8000,
  // 8000, -8000 and so on, and 0 gives silence.
  const samples = Int16Array.from({ length: 8000 }, (_, at) => (at % 2 ? loudness : -loudness));
  return Buffer.from(toWav([new Uint8Array(samples.buffer)]));
}

test("a text always has the same translation, unless a test sets another one", async () => {
  const first = await translate("Good morning");
  expect(first).toEqual({ translatedText: expect.stringMatching(/^Good morning \[es \d{4}\]$/) });
  // The whole first reply is expected again, so the number in brackets must not change between
  // requests.
  expect(await translate("Good morning", "?includeAccuracyScore=true")).toEqual({
    ...(first as object),
    accuracyScore: 0.95,
  });
  // The second entry sets only a delay, so "Wait" keeps its generated translation.
  await server.send("PUT /_control/texts", {
    body: [
      { text: "Good morning", target: "es", translatedText: "Buenos días", accuracyScore: 0.4 },
      { text: "Wait", delayMs: 150 },
    ],
  });
  const before = Date.now();
  expect(await translate("Wait")).toEqual({ translatedText: expect.stringMatching(/^Wait \[es/) });
  // The limit is 5 ms below the delay, since timers and the clock round to milliseconds.
  expect(Date.now() - before).toBeGreaterThanOrEqual(145);
  expect(await translate("Good morning", "?includeAccuracyScore=true")).toEqual({
    translatedText: "Buenos días",
    accuracyScore: 0.4,
  });
});

test("known sentences have real translations", async () => {
  // The text is found although it has no capital letter and no question mark.
  expect(await translate("where does it hurt")).toEqual({ translatedText: "¿Dónde le duele?" });
});

// Spaces around the text, case and a missing question mark do not matter, and the feminine Spanish
// variant leads to the same phrase as the others. The beginning of a phrase is not enough.
// `constructor` checks that an inherited property is not taken for a culture.
test.each([
  ["  are you TIRED", "en-US", "es-ES", 102],
  ["¿Está cansada?", "es-ES", "en-US", 102],
  ["Please wait outside.", "en-US", "es-ES", undefined],
  ["Are you", "en-US", "es-ES", undefined],
  ["Are you tired?", "en-US", "constructor", undefined],
])(
  "%j in %s is a phrase in %s: %s",
  async (text, cmsSourceCultureCode, cmsTargetCultureCode, id) => {
    const { json } = await send("POST /api/live-translation/get-exact-matching-phrases", {
      text,
      cmsSourceCultureCode,
      cmsTargetCultureCode,
    });
    const found = json as Record<
      "exactMatchedSourceLabel" | "exactMatchedTargetLabel",
      { id: number } | undefined
    >;
    // Source and target are the same phrase in two languages, so both ids are equal. Without a
    // match the reply is an empty object and both are `undefined`.
    expect([found.exactMatchedSourceLabel?.id, found.exactMatchedTargetLabel?.id]).toEqual([
      id,
      id,
    ]);
  },
);

test("speech is transcribed as the script says, and silence is reported", async () => {
  const hear = (sound: Buffer) =>
    send("POST /api/live-translation/speech-to-text", {
      audio: sound.toString("base64"),
      cultureCode: "es-ES",
    });
  const silent = await hear(wave(0));
  expect([silent.status, silent.text]).toEqual([
    400,
    "Speech service error: InitialSilenceTimeout",
  ]);
  expect((await hear(wave(8000))).text).toBe("Me duele la cabeza.");
  await server.send("PUT /_control/utterances", { body: [{ text: "Hola" }] });
  // The elements are awaited from left to right. The first recording uses up the only utterance,
  // and the second gets an empty text.
  expect([(await hear(wave(8000))).text, (await hear(wave(8000))).text]).toEqual(["Hola", ""]);
  expect((await hear(Buffer.from("no sound"))).status).toBe(400);
});

test("the language of a recording is detected, and the log shows the upload", async () => {
  const { signatureOf } = await import("../http/signature");
  const { defaultOptions } = await import("../server");
  const address = "/api/language-detection/audio";
  const detect = async (sound: Buffer) => {
    // The upload is a multipart form, so it is sent with `fetch`, and the signature and the token
    // are added by hand. The content type is left out because `fetch` has to write the form's
    // boundary into it.
    const form = new FormData();
    form.append("file", new Blob([new Uint8Array(sound)], { type: "audio/wav" }), "audio.wav");
    const headers = {
      ukey: signatureOf(defaultOptions.apiToken, address),
      Authorization: `Bearer ${await server.signIn("tom")}`,
    };
    return (await fetch(server.origin + address, { method: "POST", body: form, headers })).json();
  };
  expect(await detect(wave(8000))).toEqual({
    languages: [
      { languageCode: "es-ES", confidence: 0.93 },
      { languageCode: "pt-BR", confidence: 0.5 },
    ],
  });
  // Here silence is an empty list, not an error as in speech recognition.
  expect(await detect(wave(0))).toEqual({ languages: [] });
  const log = (await server.send("GET /_control/log")).json as {
    request: { path: string; body: unknown };
  }[];
  // `find` returns the first entry for this address. The loud recording was sent first, so its
  // bytes are expected.
  expect(log.find((entry) => entry.request.path === address)?.request.body).toEqual({
    name: "file",
    fileName: "audio.wav",
    contentType: "audio/wav",
    base64: wave(8000).toString("base64"),
  });
});
