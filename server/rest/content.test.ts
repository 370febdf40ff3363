/*
 * Runs the content endpoints over HTTP against one server, which starts once with 120 extra
 * phrases and is reset before each test, so that no test depends on another. Replies are mostly
 * read through `get` and compared with fixed ids, counts and texts of the server's own content. A
 * change to that content therefore has to be repeated in the numbers here. Tests that look at a
 * status or a header use `server.send` directly.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import type {
  AppText,
  ContentGroup,
  ContentHighlight,
  Language,
  PhraseTranslation,
} from "../../src/services/records";
import { AppTextKey } from "../../src/texts/AppTextKey";
import { type TestServer, startTestServer } from "../testClient";

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer({ extraPhrases: 120 });
});
beforeEach(() => server.reset());
afterAll(() => server.close());

/**
 * The reply type is a mere cast. A refused request is not reported here but shows up in the
 * expectations that follow.
 */
const get = async <Reply>(address: string) => (await server.send(`GET ${address}`)).json as Reply;

// The culture is read from the Content-Language header. `fr-CA` falls back to the French that
// exists, and a language without app texts falls back to English. Phrases exist in more languages
// than app texts do, so `sv-SE` is English in the second row but Swedish in the fourth. The last
// row shows that case does not matter.
test.each([
  ["/api/AppText/fr-CA", "fr-FR"],
  ["/api/AppText/sv-SE", "en-US"],
  ["/api/Language/list/es-MX", "es-ES"],
  ["/api/phrase/app?cultureCode=sv-SE", "sv-SE"],
  ["/api/phrase/app?cultureCode=pl-PL", "pl-PL"],
  ["/api/phrase/app?cultureCode=ja-JP", "en-US"],
  ["/api/contentgroup/app?cultureCode=DE-de", "de-DE"],
])("%s is answered with the data of %s", async (address, culture) => {
  expect((await server.send(`GET ${address}`)).headers.get("Content-Language")).toBe(culture);
});

test("every culture has all app texts but the withheld ones", async () => {
  const texts = async (culture: string) =>
    new Map((await get<AppText[]>(`/api/AppText/${culture}`)).map((entry) => [entry.name, entry]));
  const english = await texts("en-US");
  // Comparing arrays also fixes the order: English lists the names as `AppTextKey` declares them.
  expect([...english.keys()]).toEqual(Object.keys(AppTextKey));
  for (const [culture, missing] of [
    ["es-ES", 0],
    ["de-DE", 2],
    ["fr-FR", 7],
  ] as const) {
    const own = await texts(culture);
    // The culture stands on both sides so that a failure in the loop tells which culture it was.
    expect([culture, english.size - own.size]).toEqual([culture, missing]);
    expect(own.get("link_faq")?.text).toBe(`${server.origin}/pages/faq`);
    expect(own.get("doYouUnderstand")?.labelId).toBe(301);
  }
  // A text without a real translation is the English one with the culture in brackets.
  expect((await texts("de-DE")).get("ok")?.text).toBe(`${english.get("ok")?.text} [de-DE]`);
});

test("each language has the expected phrases", async () => {
  const languages = await get<Language[]>("/api/Language/list/en-US?applicationName=app");
  const counts = languages.map((language) => [
    language.languageCode,
    language.numberOfVerifiedPhrases,
  ]);
  // `extra` must equal the `extraPhrases` given to `startTestServer`. The fully translated
  // languages then have 41 + 120 = 161 phrases and the partly translated ones 7 + 120 = 127.
  const [extra, few] = [120, 7 + 120];
  expect(Object.fromEntries(counts)).toEqual({
    "en-US": 41 + extra,
    "es-ES": 41 + extra,
    "de-DE": 41 + extra,
    "fr-FR": 41 + extra,
    "pl-PL": 0,
    "so-SO": few,
    "sv-SE": few,
    "ar-SA": few,
    "pt-PT": few,
    "my-MM": few,
    "fa-AF": few,
  });
  for (const { languageCode } of languages) {
    const phrases = await get<PhraseTranslation[]>(`/api/phrase/app?cultureCode=${languageCode}`);
    const marks = phrases.filter(
      (phrase) => phrase.id < 400 && phrase.variants.some((variant) => variant.text.includes("[")),
    );
    expect([languageCode, marks]).toEqual([languageCode, []]);
    const checksums = phrases.flatMap((phrase) =>
      phrase.variants.map((variant) => variant.soundChecksum),
    );
    // A set drops duplicates, so equal sizes mean that no two variants of a language share a
    // recording.
    expect(new Set(checksums).size).toBe(checksums.length);
  }
  expect(languages.at(-1)).toMatchObject({
    languageCode: "fa-AF",
    name: "Dari",
    baseLanguageName: "Persian",
  });
});

// A number is the expected status, a string the name of the expected sound file. Phrase 102 has no
// neutral Spanish variant, so asking for `Neutral` ends at the masculine one, while phrase 101
// falls back from feminine to neutral. `constructor` is a property that plain objects inherit, and
// it must not pass for a culture.
test.each([
  ["/api/label/102/es-ES/sound?preferredVariant=Masculine", "es102m"],
  ["/api/label/109/ar-SA/sound?preferredVariant=Masculine", 404],
  ["/api/label/102/es-ES/sound?preferredVariant=Neutral", "es102m"],
  ["/api/label/101/es-ES/sound?preferredVariant=Feminine", "es101n"],
  ["/api/label/101/fa-AF/sound", 404],
  ["/api/label/106/en-US/sound", 404],
  ["/api/label/101/constructor/sound", 404],
])("%s gives %s", async (address, expected) => {
  const { status, text } = await server.send(`GET ${address}`);
  expect(status === 200 ? text : status).toBe(
    typeof expected === "number" ? expected : `${server.origin}/files/sounds/${expected}.wav`,
  );
  if (status === 200) {
    // The reply is only an address, so the file behind it is fetched as well.
    const sound = await fetch(text);
    expect([sound.status, sound.headers.get("Content-Type")]).toEqual([200, "audio/wav"]);
  }
});

test("groups, entry points and highlights are filtered by packages", async () => {
  // Groups with ids from 100 on are left out, which keeps the expected lists short and fixed.
  const groups = async (query: string) =>
    (await get<ContentGroup[]>(`/api/contentgroup/app?cultureCode=de-DE${query}`)).filter(
      (group) => group.id < 100,
    );
  expect((await groups("")).map((group) => group.id)).toEqual([
    11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25,
  ]);
  // `%65` is an encoded "e", so this also checks that keys are decoded before they are compared.
  expect((await groups("&packages=md-free,%65mergency")).map((group) => group.id)).not.toContain(
    19,
  );
  expect((await groups("&packages=kids")).map((group) => group.id)).not.toContain(18);
  // Index 1 is group 12, the second id in the list above.
  expect((await groups(""))[1]).toMatchObject({
    displayName: "Pain [de-DE]",
    image: `${server.origin}/files/images/group-12.svg`,
  });

  const images = await get<Record<string, string[]>>("/api/phrase/images?packages=md");
  expect(images[401]).toEqual([`${server.origin}/files/images/head.png`]);

  const entry = (key: string) => server.send(`GET /api/contententrypoint/app?key=${key}`);
  expect((await entry("nurses_top_section_v1")).json).toEqual([
    // The last one leads to the generated phrases.
    { contentGroupIds: [11, 14, 12, 999, 10_000] },
  ]);
  // No matching entry point is an empty reply, not an error.
  expect((await entry("unknown")).status).toBe(204);

  // Gives the UTC date some days ago as YYYY-MM-DD; 86,400,000 is the number of milliseconds in a
  // day. The dates are relative to now, as fixed ones would drift away from the highlights.
  const day = (ago: number) => new Date(Date.now() - ago * 86_400_000).toISOString().slice(0, 10);
  const highlights = await get<ContentHighlight[]>(
    `/api/contenthighlight/app?cultureCode=es-ES&startDate=${day(5)}&endDate=${day(2)}&packages=md`,
  );
  expect(highlights.map((entryOf) => entryOf.id)).toEqual([902, 903]);
  expect(highlights[0]?.phrases?.[0]).toEqual({
    labelId: 102,
    areaIds: [12],
    translation: "¿Está cansado?",
  });
  expect(highlights[1]?.language).toEqual({ id: 6, name: "sueco" });
});

test("search finds phrases that contain every word, the closest first", async () => {
  const search = async (address: string) =>
    (
      await get<{
        results: { labels: { id: number; score: number }[]; contentGroups: { id: number }[] };
      }>(address)
    ).results;
  const { labels } = await search("/api/search?s=PAIN%20head&lang=en-US");
  // The score is the share of the phrase that the query covers: 9 of 30 characters, or 0.3. The
  // words match in either order and case.
  expect(labels[0]).toEqual({
    id: 401,
    score: "pain head".length / "Do you have pain in your head?".length,
  });
  // The copy is needed because `sort` works in place and would otherwise compare the list with
  // itself.
  const scores = labels.map((label) => label.score);
  expect(scores).toEqual([...scores].sort((a, b) => b - a));
  expect(
    (await search("/search-v1?s=night&lang=en-US")).contentGroups.map((group) => group.id),
  ).toEqual([16]);
  // A query of nothing but a space finds nothing, rather than everything.
  expect(await search("/api/search?s=%20&lang=en-US")).toEqual({ labels: [], contentGroups: [] });
});
