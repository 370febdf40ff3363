/*
 * Guards the English and Spanish app texts against gaps and against differences that would break a
 * screen. `collect` reduces a file to what one reader finds in each text, such as its
 * placeholders, and drops keys where it finds nothing. The results are compared with the tables
 * below or between the two languages. A text that gains a placeholder or a tag therefore needs an
 * entry in its table.
 */
import { expect, test } from "vitest";
import { AppTextKey } from "../../../src/texts/AppTextKey";
import { builtInTexts } from "../../../src/texts/builtInTexts";
import english from "./en-US.json";
import spanish from "./es-ES.json";

type Texts = Record<string, string>;

/**
 * The files are compared with this as an array, so their keys must also stand in the same order.
 */
const keys = Object.keys(AppTextKey);

/**
 * Several placeholders of one text are listed alphabetically with a space between, as
 * `placeholdersOf` returns them.
 */
const placeholders: Texts = {
  phraseListCount: "%phrase_count%",
  contentHighlight_newPhrasesTitle: "%phrase_count%",
  amount_new: "%amount%",
  amount_areas: "%amount%",
  amount_branches: "%amount%",
  amount_playlists: "%amount%",
  amount_languages: "%amount%",
  languageSelector_allHeader: "%number%",
  phraseSelector_noResultsHeader: "%search_term%",
  playlists_phraseAddedToPlaylist: "%playlist_name%",
  playlists_phraseRemovedFromPlaylist: "%playlist_name%",
  playlists_editingSpecificPlaylist: "%playlist_name%",
  playlists_removePlaylistWarningText: "%playlist_name%",
  playlists_clinicPlaylistsDescription: "%clinic_name%",
  userManagement_removeConfirmation: "%clinic_name% %email%",
  userManagement_moreActions: "%email%",
  playlistsByOrganizationName: "%organization_name%",
  login_continueWithSso: "%organization_name%",
  sso_continueWithProvider: "%provider_name%",
  languageDetails_baseLanguageDescription: "%base_language_name% %language_name%",
  languageDetails_verifiedPhrasesTitle: "%verified_phrases_count%",
  contentHighlight_newLanguageDescription: "%language_name%",
  shareAppMessage: "%link%",
  playlistDemo_SplashScreenDescription: "%total_contentGroupPlaylist_count%",
  playlistDemo_SelectPlaylistDescription:
    "%playlists_demo_count% %professional_fields_count% %total_phrase_count%",
  playlist_playlistByName: "%name%",
  sessionLog_savedSessionEntryCount: "%count%",
};

/**
 * Tags stand in the order of the text, without the words between them.
 */
const markup: Texts = {
  disclaimerConfirmationImplicit: "<link></link><link></link>",
  accountSettings_confirmDeleteAccountDescription: "<link></link>",
  codeVerification_resendCodeLinkText: "<link></link>",
  phraseSelector_noResultsBody: "<link></link>",
  playlist_playlistByName: "<em></em>",
  sessionLog_savedSessionEntryCount: "<em></em>",
  hipaaCompliant: "<em></em>",
  gdprCompliant: "<em></em>",
};

/**
 * The mere presence of these texts turns a feature on, so the built-in ones must not contain them.
 */
const switches = [
  "featureFlag_sessionLogging",
  "featureFlag_handsFree",
  "featureFlag_starredPlaylists",
  "featureFlag_liveTranslate_Reply",
  "featureFlag_liveTranslateVerifiedPhrase",
  "liveTranslateBackTranslation_title",
  "playlists_copyToClipboard",
];

/** The lab fills in its texts by itself, so they are only compared between languages. */
const isLabKey = (key: string) => /^(offline|linguisticLab)_/.test(key);

/** The results of `read`, without the empty ones. */
function collect(texts: Texts, read: (text: string) => string): Texts {
  const found = Object.entries(texts).map(([key, text]) => [key, read(text)]);
  return Object.fromEntries(found.filter(([, value]) => value));
}

/**
 * Sorted, since another language may need another word order. Repeated placeholders are kept and
 * so must match in number.
 */
const placeholdersOf = (text: string) => (text.match(/%\w+%/g) ?? []).toSorted().join(" ");
const markupOf = (text: string) => (text.match(/<[^>]*>/g) ?? []).join("");
/**
 * Returns the whole text, so that both languages must have exactly the same address.
 */
const addressOf = (text: string) => (text.includes("{origin}") ? text : "");

test.each([
  ["en-US", english],
  ["es-ES", spanish],
])("%s has every text, with the placeholders and markup that the screens fill in", (_, texts) => {
  expect(Object.keys(texts)).toEqual(keys);
  expect(Object.entries(texts).filter(([, text]) => text.trim().length === 0)).toEqual([]);
  // Only placeholders leave out the lab's keys. Its markup would still have to be in the table.
  const filled = Object.entries(collect(texts, placeholdersOf)).filter(([key]) => !isLabKey(key));
  expect(Object.fromEntries(filled)).toEqual(placeholders);
  expect(collect(texts, markupOf)).toEqual(markup);
});

test("both languages agree on placeholders and on web addresses", () => {
  expect(collect(spanish, placeholdersOf)).toEqual(collect(english, placeholdersOf));
  expect(collect(spanish, addressOf)).toEqual(collect(english, addressOf));
  // The fixed number shows a loss that happens in both files alike, which the comparison above
  // would let pass.
  expect(Object.keys(collect(english, addressOf))).toHaveLength(6);
});

test("built-in texts equal the English ones of the backend, and turn on no feature", () => {
  // English may have more texts than the built-in ones, but each built-in text must be equal to
  // its counterpart.
  expect(english).toMatchObject(builtInTexts);
  expect(Object.keys(builtInTexts).filter((key) => switches.includes(key))).toEqual([]);
});
