import type { CurrentRouteParams } from "#/state/settingsState";

/** Ids and modes. All other params are left out, since they may contain e-mail addresses, codes or typed texts. */
const loggedParams = [
  "tab",
  "name",
  "screen",
  "labelId",
  "contentGroupId",
  "addToPlaylistId",
  "playlistId",
  "isClinicPlaylist",
  "clinicId",
  "highlightId",
  "customTypeId",
  "serviceType",
  "newLanguageId",
  "targetLocale",
  "labOfflineSupport",
  "mode",
  "context",
  "isTutorial",
  "selectedMode",
  "selectedType",
  "sourceScene",
  "handsFreeRecognizerMode",
  "inputMode",
  "inputLanguageCode",
  "preferredDialectCultureCode",
  "inputRole",
  "recognizerMode",
  "doneRoute",
  "doneTab",
  "step",
] as const;

export type RouteData = Partial<Record<(typeof loggedParams)[number], string | number | boolean>>;

/** The params of a route that may be sent to analytics services. */
export function loggedRouteParams(
  params: CurrentRouteParams | object | null | undefined,
): RouteData {
  const given = (params ?? {}) as Record<string, unknown>;
  const logged: RouteData = {};
  for (const name of loggedParams) {
    const value = given[name];
    if (typeof value === "string" || typeof value === "number" || typeof value === "boolean")
      logged[name] = value;
  }
  return logged;
}
