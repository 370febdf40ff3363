/*
 * Rewrites finished responses into other forms. A request passes the middleware, which notes the
 * ways chosen at that moment and some facts about the request, and swaps in its own `end`. When
 * the response ends, its status, body, type and language become a plain record, each chosen way
 * maps that record to the next, and the result is sent with new headers. The choice is shared by
 * all requests until it is replaced or reset. One name has no such mapping and sets the lifetime
 * of codes instead.
 */
import type { Request, RequestHandler } from "express";
import { Refusal } from "../http/refusal";
import type { Sessions } from "../sessions";
import type { State } from "../state";
import type { VerificationCodes } from "../verificationCodes";

// Backends differ where the contract leaves it open. Each of these ways turns this server's usual response into one
// that another backend may send.

interface Answer {
  status: number;
  /** A body that isn't JSON is in `text`. An empty body has neither. */
  json?: unknown;
  text?: string;
  type?: string;
  culture?: string;
}

/**
 * What the ways know of the request. It is collected before the handler runs, so a request that
 * signs a user in or out is judged by the situation before it.
 */
interface Asked {
  method: string;
  path: string;
  isSignedIn: boolean;
  isFromKnownDevice: boolean;
}

/**
 * A way leaves the given record as it is and returns a new one, or the same one where it doesn't
 * apply.
 */
type Way = (answer: Answer, asked: Asked) => Answer;
type Fields = Record<string, unknown>;

const isFields = (value: unknown): value is Fields =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/** Changes all members of a JSON value, at any depth. */
const inMembers =
  (change: (name: string, value: unknown) => unknown) =>
  (json: unknown): unknown =>
    json === undefined ? undefined : JSON.parse(JSON.stringify(json), change);

/**
 * A plain `id` only changes on these paths, while the names below change wherever they occur. The
 * path is compared in lower case and without its query.
 */
const idsOfRecords =
  /^\/api\/(user\/(organizations|clinics|library)|icon\/app|organization\/[^/]+\/(custom-)?interpreter-service(-type)?)$/;
const namedIds = ["organizationId", "clinicId", "customTypeId"];

/**
 * Numbers become texts and texts become numbers: 21 gives "21", and "s1" is read in base 36 as 28
 * * 36 + 1 = 1009. Null and an empty text stay the same.
 */
function ofOtherType(id: unknown): unknown {
  if (typeof id === "number") return String(id);
  return typeof id === "string" && id ? Number.parseInt(id, 36) : id;
}

/** Kinds of records: the members that identify them, and those that they can lack. */
const optionalMembers: [known: string[], optional: string[]][] = [
  [
    ["capabilities"],
    ["machineTranslationLanguageCode", "numberOfVerifiedPhrases", "baseLanguageName"],
  ],
  [
    ["cultureCode", "isDefault"],
    ["name", "nativeName"],
  ],
  [["name", "text"], ["labelId"]],
  [["sensitive"], ["instructionVariants", "replies", "packages"]],
  [["sections"], ["secondaryText", "image", "squareImage", "packages"]],
  [["isDefaultSelected"], ["displayName", "sortOrder"]],
  [["publishDate"], ["contentGroup", "language", "phrases", "packages"]],
  [["success"], ["token", "refreshToken", "tokenExpiryDate", "roles", "errorFeedbackKey"]],
  [["success"], ["authResult"]],
  [
    ["isClinicAccount"],
    ["email", "name", "firstname", "lastname", "organization", "isHealthcareProfessional"],
  ],
  [["isManagedManually"], ["name", "permissions"]],
  [["isInvite"], ["id", "name", "organizationConnection", "clinicConnections"]],
  [
    ["clinicId", "role"],
    ["invitationId", "invitationStatus"],
  ],
  [["contactDetails"], ["customTypeId", "websiteUri", "moreInfoUri"]],
  [["phoneNumber"], ["contactHours"]],
  [
    ["labels", "name"],
    ["imageUrl", "originalContentGroupId"],
  ],
  [["contentGroupId"], ["playlistId"]],
  [["playlistId"], ["contentGroupId"]],
  [["translatedText"], ["accuracyScore"]],
];

/**
 * Adds null for each optional member that is absent, for every kind whose known members the record
 * has. A record can match several kinds: { success: false } gets both `token: null` and
 * `authResult: null`. Members that are present keep their values.
 */
function withNulls(record: Fields): Fields {
  const missing = optionalMembers.flatMap(([known, optional]) =>
    known.every((name) => name in record) ? optional.filter((name) => !(name in record)) : [],
  );
  return { ...record, ...Object.fromEntries(missing.map((name) => [name, null])) };
}

/** Texts, languages and packages that signed-out users don't get. */
const forMembersOnly = (entry: Fields): boolean =>
  String(entry.name).startsWith("featureFlag_") ||
  entry.isDefaultSelected === false ||
  (isFields(entry.capabilities) && entry.capabilities.verifiedPhrases === false);

/**
 * Null, {} and [] are empty; false, 0 and an empty text aren't.
 */
const isEmpty = (json: unknown): boolean =>
  json === null || (typeof json === "object" && Object.keys(json).length === 0);

const errorPage = (status: number) =>
  `<!DOCTYPE html><html><head><title>${status}</title></head><body><h1>Error ${status}</h1></body></html>`;

const ways = {
  /** Sends some content to signed-in users only. */
  ownContent: (answer, { path, isSignedIn }) =>
    !isSignedIn &&
    Array.isArray(answer.json) &&
    /^\/api\/(apptext|language\/list|package\/public)\b/.test(path)
      ? { ...answer, json: answer.json.filter((entry: Fields) => !forMembersOnly(entry)) }
      : answer,
  // Turns only the outer list around; lists within its entries keep their order.
  otherOrder: (answer, { path }) =>
    Array.isArray(answer.json) &&
    /^\/api\/(apptext|language\/list|phrase\/app|package\/public)\b/.test(path)
      ? { ...answer, json: answer.json.toReversed() }
      : answer,
  // JSON.parse removes a member when its reviver returns undefined, so the score disappears
  // instead of becoming null.
  noScores: (answer) => ({
    ...answer,
    json: inMembers((name, value) => (name === "accuracyScore" ? undefined : value))(answer.json),
  }),
  otherIds: (answer, { path }) => ({
    ...answer,
    json: inMembers((name, value) =>
      namedIds.includes(name) || (name === "id" && idsOfRecords.test(path))
        ? ofOtherType(value)
        : value,
    )(answer.json),
  }),
  // Inner records are visited before those that hold them, and the outermost value comes last, so
  // a body that is a single record is filled in, too.
  nulls: (answer) => ({
    ...answer,
    json: inMembers((_, value) => (isFields(value) ? withNulls(value) : value))(answer.json),
  }),
  /** Times without a zone and with seven decimals, as some servers write them. */
  datesWithoutZone: (answer) => ({
    ...answer,
    json: inMembers((_, value) =>
      typeof value === "string"
        ? value.replace(
            /^(\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d)(?:\.(\d+))?Z$/,
            (_all, seconds: string, decimals = "") => `${seconds}.${decimals.padEnd(7, "0")}`,
          )
        : value,
    )(answer.json),
  }),
  // Only takes refusals with a `success` member; other errors on these paths keep their form.
  wrappedRefusals: (answer, { path }) =>
    answer.status >= 400 &&
    /^\/api\/account\/(login|validate-sso-token|organization-sso\/authenticate)$/.test(path) &&
    isFields(answer.json) &&
    "success" in answer.json
      ? { ...answer, json: { authResult: answer.json } }
      : answer,
  // The status stays. Since the answer now has JSON with content, `htmlForAll` leaves it alone.
  silenceAsJson: ({ text, ...answer }) =>
    text?.includes("InitialSilenceTimeout")
      ? { ...answer, type: "application/json", json: { error: { message: text } } }
      : { ...answer, text },
  // The empty object lets `htmlForAll`, further down, turn this 404 into an error page.
  refusedTransfers: (answer, { path, isFromKnownDevice }) =>
    path.endsWith("/playlist-transfer") && !isFromKnownDevice ? { status: 404, json: {} } : answer,
  /** An empty entry point isn't the answer to a change. */
  wordyDone: (answer, { path }) =>
    answer.status === 204 && !path.startsWith("/api/contententrypoint")
      ? { ...answer, status: 200, type: "text/plain", text: "Done" }
      : answer,
  // Has to stand after `wordyDone`, which would otherwise turn the 204 made here into a 200 with
  // "Done".
  emptyAsNothing: ({ json, ...answer }, { method }) =>
    method === "GET" && answer.status === 200 && json !== undefined && isEmpty(json)
      ? { status: 204, culture: answer.culture }
      : { ...answer, json },
  // An error whose body is an empty object becomes a page. Other JSON stays, and an answer without
  // JSON keeps its text but is labelled as HTML: "Done" from `wordyDone` goes out as text/html.
  htmlForAll: (answer) => {
    const isBareError = answer.status >= 400 && isFields(answer.json) && isEmpty(answer.json);
    if (isBareError)
      return { status: answer.status, type: "text/html", text: errorPage(answer.status) };
    return answer.json === undefined ? { ...answer, type: "text/html" } : answer;
  },
  smallCultures: (answer) => ({ ...answer, culture: answer.culture?.toLowerCase() }),
} satisfies Record<string, Way>;

/** Not about responses: mailed codes expire early. */
const shortCodes = "shortCodes";
const shortCodeMs = 60_000;
/**
 * All names that can be chosen, including the one that isn't in the table.
 */
const names = [...Object.keys(ways), shortCodes];

export type AnswerWay = keyof typeof ways | typeof shortCodes;

/** Turns the ids in requests back into this server's own. */
const withOwnIds = inMembers((name, value) => {
  // A client may also send the number itself, which passes unchanged.
  if (name === "clinicId" && typeof value === "string") return Number(value);
  return name === "userLibraryItemIds" && Array.isArray(value) ? value.map(Number) : value;
});

export class AnswerWays {
  private chosen: Way[] = [];

  constructor(
    private readonly backend: { state: State; sessions: Sessions; codes: VerificationCodes },
  ) {}

  /** Turns on the ways with these names, or "all", and turns off the others. */
  choose(wanted: unknown): void {
    const list = wanted === "all" ? names : wanted;
    // Checked before anything is assigned, so an unknown name leaves the earlier choice in force.
    // Repeated names make no difference, and an empty list turns everything off.
    if (!Array.isArray(list) || !list.every((name) => names.includes(name as string)))
      throw new Refusal(400, { known: names });
    // In the table's order, since later ones build on earlier ones.
    this.chosen = Object.entries(ways).flatMap(([name, way]) =>
      list.includes(name) ? [way as Way] : [],
    );
    // Assigned on every choice, so leaving the name out takes back an earlier short lifetime.
    this.backend.codes.lifetime = list.includes(shortCodes) ? shortCodeMs : undefined;
  }

  reset(): void {
    this.choose([]);
  }

  readonly apply: RequestHandler = (request, response, next) => {
    // `choose` puts a new array in place of the old one, so this request keeps its ways until it
    // is answered, even if the choice changes meanwhile.
    const { chosen } = this;
    if (chosen.length === 0) return next();
    // Has to happen before the handler reads the body, which may repeat ids as `otherIds` sent
    // them.
    if (chosen.includes(ways.otherIds)) request.body = withOwnIds(request.body);
    const asked = this.describe(request);
    // Kept and bound to the response, because the replacement below needs it to send anything.
    const end = response.end.bind(response) as (
      body?: unknown,
      ...rest: unknown[]
    ) => typeof response;
    response.end = ((body?: unknown, ...rest: unknown[]) => {
      const type = response.get("Content-Type");
      // Sounds and pictures stay the same, and a response that has begun can't be changed.
      if (response.headersSent || /^(audio|image)\//.test(type ?? "")) return end(body, ...rest);
      // `end` can also get a callback as its first argument, which counts as no body here.
      const sent = typeof body === "string" || Buffer.isBuffer(body) ? String(body) : "";
      const usual: Answer = {
        status: response.statusCode,
        culture: response.get("Content-Language"),
        type,
        ...(/json/.test(type ?? "")
          ? { json: JSON.parse(sent) as unknown }
          : sent && { text: sent }),
      };
      const other = chosen.reduce((answer, way) => way(answer, asked), usual);
      const text = other.json === undefined ? (other.text ?? "") : JSON.stringify(other.json);
      response.status(other.status);
      // Removed first, so that an answer without a type or language also loses the header. The old
      // length belongs to the old body.
      for (const name of ["Content-Type", "Content-Language", "Content-Length"])
        response.removeHeader(name);
      if (other.type) response.setHeader("Content-Type", other.type);
      if (other.culture) response.setHeader("Content-Language", other.culture);
      // Counts bytes, not characters: an "é" takes two in UTF-8. A 204 has no body, and HTTP
      // allows no length with it.
      if (other.status !== 204) response.setHeader("Content-Length", Buffer.byteLength(text));
      return end(text || undefined);
    }) as typeof response.end;
    next();
  };

  private describe({ method, baseUrl, path, headers }: Request): Asked {
    const { state, sessions } = this.backend;
    const token = /^Bearer (.+)$/i.exec(headers.authorization ?? "")?.[1];
    // A path such as /api/x/abc/playlist-transfer splits into an empty text, api, x, abc and the
    // rest, so the fourth part is the device. It is taken from the path as received, since lower
    // case could change the id.
    const [, , , oldDevice = ""] = (baseUrl + path).split("/");
    return {
      method,
      path: (baseUrl + path).toLowerCase(),
      isSignedIn: sessions.userOf(token) !== undefined,
      isFromKnownDevice: state.devices.has(decodeURIComponent(oldDevice)),
    };
  }
}
