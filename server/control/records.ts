/*
 * Changes and removes records of the server's state by the name of their kind and an id. Most
 * kinds are arrays described in one table, and a shared lookup turns kind and id into the list,
 * the key and the record, if there is one. Device keys and app texts aren't arrays, so both
 * exported functions branch off for them before that lookup. Changes are made in place on the
 * objects that the state holds, and failures are thrown as refusals with an HTTP status.
 */
import { addressOf } from "../accounts";
import { Refusal } from "../http/refusal";
import type { State } from "../state";

type Fields = Record<string, unknown>;
/**
 * Picks the members of the state that are arrays, so that a kind which names another member
 * doesn't compile. The cast to a list of records further down relies on this.
 */
type Lists = {
  [Key in keyof State]: State[Key] extends (infer _Item)[] ? Key : never;
}[keyof State];

interface Kind {
  list: Lists;
  /** The member that identifies a record; a number if `numeric` is set. */
  key: string;
  numeric?: true;
  /** The members that a new record needs for the endpoints to work. */
  blank?: () => Fields;
}

const content = { sensitive: false, isEvaluationPhrase: false, supportsLiveTranslateReply: false };

/**
 * The defaults are functions, so each new record gets arrays and objects of its own. With shared
 * ones, a change inside one record would show in the others.
 */
const kinds: Record<string, Kind> = {
  users: {
    list: "users",
    key: "id",
    blank: () => ({
      username: "",
      roles: ["AppUser"],
      settings: {},
      organizations: [],
      clinics: [],
      isClinicAccount: false,
      isEmailConfirmed: true,
      isAccountSetupCompleted: true,
      isConsentingToEmailMarketing: true,
      isDeactivated: false,
    }),
  },
  organizations: {
    list: "organizations",
    key: "id",
    numeric: true,
    blank: () => ({
      type: "Team",
      settings: [],
      permissions: [],
      isDeactivated: false,
      isManagedManually: false,
    }),
  },
  clinics: {
    list: "clinics",
    key: "id",
    numeric: true,
    blank: () => ({ username: "", organizationId: 0, isDeactivated: false }),
  },
  languages: {
    list: "languages",
    key: "id",
    numeric: true,
    blank: () => ({
      languageCode: "und",
      localized: false,
      hasGender: false,
      dialects: [],
      capabilities: {
        verifiedPhrases: false,
        transcription: false,
        machineVoice: false,
        machineTranslation: false,
        smartSearch: false,
      },
    }),
  },
  packages: { list: "packages", key: "name", blank: () => ({ isDefaultSelected: false }) },
  phrases: {
    list: "phrases",
    key: "id",
    numeric: true,
    blank: () => ({ variants: {}, ...content }),
  },
  contentGroups: {
    list: "contentGroups",
    key: "id",
    numeric: true,
    blank: () => ({ type: "Playlist", displayName: "", sections: [] }),
  },
  entryPoints: { list: "entryPoints", key: "key", blank: () => ({ entries: [] }) },
  highlights: {
    list: "highlights",
    key: "id",
    numeric: true,
    // The date is taken when a highlight is added, not when the server starts.
    blank: () => ({ publishDate: new Date().toISOString(), contentType: "ContentGroup" }),
  },
  icons: { list: "icons", key: "id", numeric: true, blank: () => ({ url: "", displayName: "" }) },
  playlists: {
    list: "playlists",
    key: "id",
    numeric: true,
    blank: () => ({ name: "", labels: [] }),
  },
  libraryItems: { list: "libraryItems", key: "id", numeric: true },
  interpreterServices: {
    list: "interpreterServices",
    key: "id",
    blank: () => ({
      organizationId: 0,
      type: "Planned",
      name: "",
      description: "",
      contactDetails: [],
    }),
  },
  customServiceTypes: {
    list: "customServiceTypes",
    key: "id",
    blank: () => ({ organizationId: 0, title: "", description: "", icon: "Planned" }),
  },
  invitations: {
    list: "invitations",
    key: "id",
    blank: () => ({ email: "", clinicId: 0, status: "Pending" }),
  },
};

/**
 * Null removes a member, and other values replace it whole: sending settings with one entry drops
 * the entries it had before. Members are defined rather than assigned, because assigning to one
 * named "__proto__" would change the record's prototype instead of adding a member.
 */
function merge(record: Fields, fields: Fields): void {
  for (const [name, value] of Object.entries(fields)) {
    if (value === null) delete record[name];
    else
      Object.defineProperty(record, name, {
        value,
        enumerable: true,
        configurable: true,
        writable: true,
      });
  }
}

function locate(
  state: State,
  kindName: string,
  id: string,
): { kind: Kind; list: Fields[]; key: string | number; record?: Fields } {
  // Only the table's own names count, so "constructor" leads to a 404 and not to an inherited
  // function.
  const kind = Object.hasOwn(kinds, kindName) ? kinds[kindName] : undefined;
  if (!kind) throw new Refusal(404);
  const list = state[kind.list] as unknown as Fields[];
  // Languages can also be found by their code, users by their name.
  const record =
    list.find((entry) => String(entry[kind.key]) === id || entry.languageCode === id) ??
    (kindName === "users"
      ? list.find((entry) => addressOf(String(entry.username)) === addressOf(id))
      : undefined);
  // Checked only after the search, since a language code such as "sv" is a fine id for a language
  // that exists. For a new record, "12" becomes the number 12 while "sv" is refused. Fifteen
  // digits stay below 2^53, so the conversion is exact.
  if (!record && kind.numeric && !/^\d{1,15}$/.test(id)) throw new Refusal(400);
  return { kind, list, key: kind.numeric ? Number(id) : id, record };
}

export function changeRecord(state: State, kindName: string, id: string, fields: Fields): void {
  if (kindName === "devices") {
    state.devices.add(id);
  } else if (kindName === "appTexts") {
    // Accepts "sv" or "pt-BR" but not "english". The id becomes a member name of a plain object,
    // and this pattern also keeps out inherited names such as "constructor".
    if (!/^[a-z]{2,3}(-\w+)*$/i.test(id)) throw new Refusal(400);
    merge((state.appTexts[id] ??= {}), fields);
  } else {
    const { kind, list, key, record } = locate(state, kindName, id);
    if (record) merge(record, fields);
    else {
      // The order matters: the sent fields come after the defaults, so they win, and a null among
      // them takes a default away again. Kinds without defaults start with just their key.
      const added = { [kind.key]: key, ...kind.blank?.() };
      merge(added, fields);
      list.push(added);
    }
  }
}

export function removeRecord(state: State, kindName: string, id: string): void {
  if (kindName === "devices") {
    if (!state.devices.delete(id)) throw new Refusal(404);
  } else if (kindName === "appTexts") {
    // Unlike the other kinds, texts that don't exist cause no refusal here.
    delete state.appTexts[id];
  } else {
    const { list, record } = locate(state, kindName, id);
    if (record) list.splice(list.indexOf(record), 1);
    else if (kindName !== "entryPoints") throw new Refusal(404);
    // Without a record of its own, a key may match an entry point by its ending ("*…"). This empty one comes before
    // that.
    else list.push({ key: id, entries: [] });
  }
}
