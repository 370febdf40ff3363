/*
 * Serves the app's texts, languages, phrases, groups, highlights and sounds to callers who need
 * not be signed in. A handler typically settles the culture, narrows the records in `state` by the
 * `packages` query and maps the rest to the form that is sent, with file addresses completed by
 * the request's origin. The handlers read `state` and change nothing in it.
 */
import type { AppText, TargetGender } from "../../src/services/records";
import { markedAppText } from "../content/appTexts";
import { culturesWithoutRecordings, missingRecordings } from "../content/phrases";
import { groupIn, highlightIn, languageIn, phraseIn, servedCulture } from "../contentInCulture";
import type { Backend } from "../backend";
import { withOrigin } from "../http/origin";
import { found, Refusal } from "../http/refusal";
import { marked } from "../markedText";
import { variantsIn } from "../state";
import type { Call } from "./call";
import type { Endpoints } from "./endpoints";

/**
 * Id of the phrase that is sent as `labelId` along with the app text `doYouUnderstand`.
 */
const understandPhrase = 301;

/** `md-free` and `md-paid` are old names of `md`. */
const packageKey = (key: string) => key.replace(/^md-(free|paid)$/, "md");

/**
 * Reads the query once and returns a filter for records. Without the query every record passes,
 * and a record without packages passes whatever is asked. Keys are unified on both sides, so
 * asking for `md-free` also finds a record filed under `md-paid`.
 */
function inPackages(call: Call): (record: { packages?: string[] }) => boolean {
  const asked = call.queryKeys("packages")?.map(packageKey);
  return ({ packages }) =>
    !asked || !packages?.length || packages.some((key) => asked.includes(packageKey(key)));
}

export function contentEndpoints(api: Endpoints, { state }: Backend): void {
  // A function and not a list, so that each request sees the languages as they are in `state` at
  // that moment.
  const localized = () => state.languages.filter((language) => language.localized);

  /** Chooses the culture and also sends it in a header: the app stores the data under it. */
  function announced(call: Call, asked: string | undefined, languages = localized()): string {
    // By default only localized languages can be chosen. The phrase endpoint passes all languages
    // instead, since a language can have phrases without having app texts.
    const culture = servedCulture(languages, asked);
    call.response.set("Content-Language", culture);
    return culture;
  }

  api.open("GET /api/AppText/:culture", (call) => {
    const culture = announced(call, call.path("culture"));
    // A culture with texts of its own is served as it stands, and its gaps are not filled from
    // English. The marked English texts are used only if the culture has no entry at all.
    const texts =
      state.appTexts[culture] ??
      Object.fromEntries(
        Object.entries(state.appTexts["en-US"] ?? {}).map(([name, text]) => [
          name,
          markedAppText(text, culture),
        ]),
      );
    return Object.entries(texts).map(([name, text]): AppText => ({
      name,
      text: withOrigin(text, call.origin),
      ...(name === "doYouUnderstand" && { labelId: understandPhrase }),
    }));
  });

  api.open("GET /api/Language/list/:culture", (call) => {
    const culture = announced(call, call.path("culture"));
    return state.languages.map((language) => languageIn(state, language, culture));
  });

  api.open("GET /api/phrase/app", (call) => {
    const culture = announced(call, call.query("cultureCode"), state.languages);
    // Drops phrases whose variants in this culture are missing or an empty list.
    return state.phrases
      .filter((phrase) => phrase.variants[culture]?.length)
      .map((phrase) => phraseIn(phrase, culture));
  });

  api.open("GET /api/phrase/images", (call) => {
    const wanted = state.phrases.filter((phrase) => phrase.images?.length).filter(inPackages(call));
    // The result is an object from phrase id to image addresses, not a list.
    return Object.fromEntries(
      wanted.map((phrase) => [
        phrase.id,
        phrase.images?.map((image) => withOrigin(image, call.origin)),
      ]),
    );
  });

  api.open("GET /api/package/public", (call) => {
    // Uses `servedCulture` directly, so this reply names no culture in its header.
    const culture = servedCulture(localized(), call.query("cultureCode"));
    return state.packages.map((entry) => ({
      ...entry,
      ...(entry.displayName && { displayName: marked(entry.displayName, culture) }),
    }));
  });

  api.open("GET /api/contentgroup/app", (call) => {
    const culture = announced(call, call.query("cultureCode"));
    return state.contentGroups
      .filter(inPackages(call))
      .map((group) => groupIn(group, culture, call.origin));
  });

  api.open("GET /api/contententrypoint/app", (call) => {
    const key = (call.query("key") ?? "").toLowerCase();
    // An exact key wins over a pattern. In a pattern the leading `*` stands for any beginning:
    // `*_v1` would match `nurses_top_section_v1`. Inside this handler the name `found` hides the
    // imported function.
    const found =
      state.entryPoints.find((entry) => entry.key.toLowerCase() === key) ??
      state.entryPoints.find(
        (entry) => entry.key.startsWith("*") && key.endsWith(entry.key.slice(1).toLowerCase()),
      );
    const entries = found?.entries.filter(inPackages(call)) ?? [];
    // An empty list becomes `undefined`, which is answered with 204.
    return entries.length ? entries : undefined;
  });

  api.open("GET /api/contenthighlight/app", (call) => {
    const culture = servedCulture(localized(), call.query("cultureCode"));
    // An empty or absent date leaves that side open. ISO dates sort as strings in the order of
    // time, so plain comparison works, and both ends are included.
    const [from, to] = [call.query("startDate") || "0000", call.query("endDate") || "9999"];
    return state.highlights
      .filter(inPackages(call))
      .filter(
        ({ publishDate }) => publishDate.slice(0, 10) >= from && publishDate.slice(0, 10) <= to,
      )
      .map((highlight) => highlightIn(state, highlight, culture, call.origin));
  });

  api.open("GET /api/icon/app", (call) =>
    state.icons.map((icon) => ({ ...icon, url: withOrigin(icon.url, call.origin) })),
  );

  api.open("GET /api/label/:labelId/:culture/sound", (call) => {
    const labelId = call.id("labelId");
    const phrase = found(state.phrases.find((entry) => entry.id === labelId));
    const variants = variantsIn(phrase, call.path("culture"));
    // The wish comes first, then a fixed order. A missing or unknown wish matches no variant and
    // is passed over, which is why the cast does no harm.
    const order = [
      call.query("preferredVariant"),
      "Neutral",
      "Masculine",
      "Feminine",
    ] as TargetGender[];
    const variant = order
      .map((type) => variants.find((entry) => entry.type === type))
      .find(Boolean);
    // Only the chosen variant is checked. If it has no recording the answer is 404, even if a
    // later variant in the order has one.
    if (!variant || !hasRecording(call.path("culture"), variant.soundChecksum))
      throw new Refusal(404);
    call.sendText(`${call.origin}/files/sounds/${encodeURIComponent(variant.soundChecksum)}.wav`);
  });

  // `void` turns the result into `undefined`, so the answer is 204 and the event is not kept.
  api.open("POST /api/Label/:labelId/translation/event", (call) => void call.fields);
}

/**
 * All three conditions must hold: the variant has a checksum, this recording is not listed as
 * missing, and the culture has recordings at all. The culture is compared exactly, including case.
 */
export function hasRecording(culture: string, soundChecksum: string): boolean {
  return (
    soundChecksum !== "" &&
    !missingRecordings.includes(soundChecksum) &&
    !culturesWithoutRecordings.includes(culture)
  );
}
