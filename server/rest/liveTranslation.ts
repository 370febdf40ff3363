/*
 * Answers the live translation requests from the shared `translations`, `utterances` and `speech`
 * services. Handlers check the input, ask one of the services and shape its reply. The speech
 * endpoints write to the response themselves, while the others return a value that is sent as
 * JSON. Language detection is open to all signed-in users, the rest to translators.
 */
import { setImmediate, setTimeout as wait } from "node:timers/promises";
import type { Backend } from "../backend";
import { Refusal } from "../http/refusal";
import type { Call } from "./call";
import type { Endpoints } from "./endpoints";

/** The longest text that the speech service accepts. */
const longestText = 3000;

/**
 * 44 bytes is the length of a plain WAV header. The four bytes between the two names hold a size,
 * which is not checked.
 */
const isWave = (sound: Buffer) =>
  sound.length >= 44 &&
  sound.toString("latin1", 0, 4) === "RIFF" &&
  sound.toString("latin1", 8, 12) === "WAVE";

export function liveTranslationEndpoints(
  api: Endpoints,
  { translations, utterances, speech }: Backend,
): void {
  api.translator("POST /api/live-translation/translate", async (call) => {
    const [text, source, target] = [
      call.text("text", true),
      call.text("sourceLanguage", true),
      call.text("targetLanguage", true),
    ];
    const { translatedText, accuracyScore, delayMs } = translations.translate(text, source, target);
    // Holds back only this reply; other requests go on.
    if (delayMs) await wait(delayMs);
    // The score is sent only if the query is exactly `true`.
    return {
      translatedText,
      ...(call.query("includeAccuracyScore") === "true" && { accuracyScore }),
    };
  });

  api.translator("POST /api/live-translation/get-exact-matching-phrases", (call) => {
    const match = translations.exactMatch(
      call.text("text", true),
      call.text("cmsSourceCultureCode"),
      call.text("cmsTargetCultureCode"),
    );
    return match
      ? { exactMatchedSourceLabel: match.source, exactMatchedTargetLabel: match.target }
      : {};
  });

  api.translator("POST /api/live-translation/speech-to-text", (call) => {
    const [audio, cultureCode] = [
      Buffer.from(call.text("audio"), "base64"),
      call.text("cultureCode"),
    ];
    if (!isWave(audio)) throw new Refusal(400);
    // Silence is checked first, so it does not use up an utterance. If no utterance is left, the
    // text is empty.
    if (speech.isSilent(audio)) call.sendText("Speech service error: InitialSilenceTimeout", 400);
    else call.sendText(utterances.recorded([cultureCode])?.text ?? "");
  });

  function speak(call: Call): Promise<Buffer> {
    const text = call.text("text");
    // 3000 UTF-16 units are accepted, 3001 are refused.
    if (text.length > longestText) throw new Refusal(400);
    return speech.speak(text, call.text("cultureCode"));
  }

  api.translator("POST /api/live-translation/text-to-speech", async (call) => {
    call.response.type("audio/wav").end(await speak(call));
  });

  api.translator("POST /api/live-translation/text-to-speech-stream", async (call) => {
    // `Buffer.from` makes a copy, so the change below does not reach the buffer that `speak`
    // returned. The length follows the four letters of `data`: if they start at byte 36, it is at
    // byte 40.
    const sound = Buffer.from(await speak(call));
    // A file that is streamed while it is generated has the length 0.
    sound.writeUInt32LE(0, sound.indexOf("data") + 4);
    call.response.type("audio/wav");
    // A sound of 20,000 bytes goes out as 8192, 8192 and 3616, as `subarray` stops at the end. The
    // wait after each piece lets the event loop run, so the pieces are not all written in one go.
    for (let at = 0; at < sound.length; at += 8192) {
      call.response.write(sound.subarray(at, at + 8192));
      await setImmediate();
    }
    call.response.end();
  });

  api.user("POST /api/language-detection/audio", (call) => {
    const file = call.files.find((entry) => entry.name === "file");
    if (!file || !isWave(file.data)) throw new Refusal(400);
    const languages = [
      { languageCode: "es-ES", confidence: 0.93 },
      { languageCode: "pt-BR", confidence: 0.5 },
    ];
    // The languages are fixed. Only silence makes a difference.
    return { languages: speech.isSilent(file.data) ? [] : languages };
  });
}
