/*
 * Registers the routes for files and pages on the Express app. Sounds, pictures and model files
 * are made or looked up as buffers and go through one sender, which handles caching and partial
 * requests; pages are sent directly as HTML. Whatever can't be found is refused with 404, whereas
 * a picture is drawn for whichever name is asked for.
 */
import type { Express } from "express";
import type { Backend } from "../backend";
import { sendBytes } from "../http/bytes";
import { Refusal } from "../http/refusal";
import { hasRecording } from "../rest/content";
import { pageOf, pages } from "./pages";
import { colouredPicture, drawing } from "./pictures";
import { standInFile } from "./standInModels";

const recordingWhileSteered = 800;
/** From this size on a download is slowed down, so that its progress can be seen. */
const largeFile = 1_000_000;
/**
 * The sender splits this into 40 pieces a second of 100,000 bytes each, so a file of 5,000,000
 * bytes takes a little over a second.
 */
const largeFileBytesPerSecond = 4_000_000;

/** Serves sounds, pictures and pages. They are requested without the app's headers, so no rights are checked. */
export function serveFiles(app: Express, { options, state, speech }: Backend): void {
  // A matching checksum isn't enough: the culture must have a recording too, otherwise the search
  // goes on with the next culture or phrase.
  function recordedText(soundChecksum: string): { text: string; culture: string } | undefined {
    for (const phrase of state.phrases) {
      for (const [culture, variants] of Object.entries(phrase.variants)) {
        const variant = variants.find((entry) => entry.soundChecksum === soundChecksum);
        if (variant && hasRecording(culture, soundChecksum)) return { text: variant.text, culture };
      }
    }
    return undefined;
  }

  app.get("/files/sounds/:soundChecksum.wav", async (request, response) => {
    const { soundChecksum } = request.params;
    const recorded = recordedText(soundChecksum);
    if (!recorded) throw new Refusal(404);
    // Under test control a tone derived from the checksum replaces real speech, so nothing has to
    // be synthesized.
    const sound = options.control
      ? speech.tone(soundChecksum, recordingWhileSteered)
      : await speech.speak(recorded.text, recorded.culture);
    sendBytes(request, response, "audio/wav", sound);
  });

  app.get("/files/speech/:audioId.wav", (request, response) => {
    const sound = speech.kept(request.params.audioId);
    if (!sound) throw new Refusal(404);
    sendBytes(request, response, "audio/wav", sound);
  });

  app.get("/files/images/:name.svg", (request, response) => {
    sendBytes(request, response, "image/svg+xml", Buffer.from(drawing(request.params.name)));
  });

  app.get("/files/images/:name.png", (request, response) => {
    sendBytes(request, response, "image/png", colouredPicture(request.params.name));
  });

  app.get("/files/models/*path", (request, response) => {
    // Express delivers a wildcard as a list of path segments, which are joined again to form the
    // address.
    const file = standInFile(request.params.path.join("/"));
    if (!file) throw new Refusal(404);
    sendBytes(request, response, "application/octet-stream", file, {
      kept: false,
      ...(file.length >= largeFile && { bytesPerSecond: largeFileBytesPerSecond }),
    });
  });

  app.get("/pages/*name", (request, response) => {
    // Empty segments are dropped and case is ignored, so "/pages/Home//SV" finds the page
    // "home/sv".
    const name = request.params.name.filter(Boolean).join("/").toLowerCase();
    const page = Object.hasOwn(pages, name) ? pages[name] : undefined;
    if (!page) throw new Refusal(404);
    response.type("html").send(pageOf(page));
  });
}
