import { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import type { RouteParams } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";

/** Reads a value from an address. Returns undefined if it is invalid. */
type Kind = (text: string) => string | number | boolean | undefined;

const id: Kind = (text) => (/^\d{1,15}$/.test(text) ? Number(text) : undefined);
const flag: Kind = (text) => (text === "true" ? true : text === "false" ? false : undefined);
const word: Kind = (text) => (/^[\w.-]{1,100}$/.test(text) ? text : undefined);
const oneOf =
  (...values: string[]): Kind =>
  (text) =>
    values.includes(text) ? text : undefined;
const route = oneOf(...Object.values(Routes));

type ParamsInAddress = {
  [Name in keyof RouteParams]?: { [Param in keyof NonNullable<RouteParams[Name]>]?: Kind };
};

const language = { newLanguageId: id, targetLocale: word, labOfflineSupport: flag };
const contentGroup = { contentGroupId: id, addToPlaylistId: id };
const recognizerMode = oneOf(...Object.values(HandsFreeRecognizerMode));
const done = { doneRoute: route, doneTab: oneOf(...Object.values(Tabs)) };
const turn = {
  cycleId: id,
  inputLanguageCode: word,
  inputRole: oneOf("driver", "responder"),
  labelId: id,
};

/** The params that a route's address contains. All others stay out, such as records and texts that users entered. */
const paramsInAddress: ParamsInAddress = {
  TargetLanguageSelector: language,
  LiveTranslateTargetLanguageSelector: language,
  LiveTranslateSourceLanguageSelector: { labOfflineSupport: flag },
  ClinicSelector: { organizationId: word },
  Feedback: { selectedType: word, sourceScene: route },
  PlaylistExternal: { playlistId: id },
  EditPlaylist: { playlistId: id, isClinicPlaylist: flag },
  ContentGroupBranch: contentGroup,
  ContentGroupPlaylist: contentGroup,
  ContentGroupArea: contentGroup,
  NewPhrases: { highlightId: id },
  InterpreterService: { serviceType: word, customTypeId: word },
  LiveTranslate: {
    selectedMode: oneOf("takeTurns", "handsFree"),
    handsFreeRecognizerMode: recognizerMode,
  },
  GlobalLiveTranslateInput: turn,
  GlobalLiveTranslateOutput: turn,
  LiveTranslateOutput: { ...turn, ...done },
  LiveTranslateHandsFreeOutput: { ...done, cycleId: id, recognizerMode, autoStartHandsFree: flag },
};

const kindsOf = (routeName: string): [string, Kind][] =>
  Object.entries((paramsInAddress as Record<string, Record<string, Kind>>)[routeName] ?? {});

export function readAddressParams(routeName: string, query: URLSearchParams): object | undefined {
  const found = kindsOf(routeName).flatMap(([name, read]) => {
    const text = query.get(name);
    const value = text === null ? undefined : read(text);
    return value === undefined ? [] : [[name, value] as const];
  });
  return found.length > 0 ? Object.fromEntries(found) : undefined;
}

/** The query part of an address, with its question mark. Empty if there are no params. */
export function writeAddressParams(routeName: string, params: object | undefined): string {
  const query = new URLSearchParams();
  for (const [name, read] of kindsOf(routeName)) {
    const value = (params as Record<string, unknown> | undefined)?.[name];
    if (value === undefined || value === null || typeof value === "object") continue;
    if (read(String(value)) !== undefined) query.set(name, String(value));
  }
  const text = query.toString();
  return text && `?${text}`;
}
