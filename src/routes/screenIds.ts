import type { RouteParams } from "./params";

type Subjects = { [Name in keyof RouteParams]?: keyof NonNullable<RouteParams[Name]> };

/**
 * The param that identifies what a screen shows: two playlists are two screens, the same playlist is only opened once.
 */
const subjects: Subjects = {
  PlaylistExternal: "playlistId",
  EditPlaylist: "playlistId",
  ContentGroupBranch: "contentGroupId",
  ContentGroupPlaylist: "contentGroupId",
  ContentGroupArea: "contentGroupId",
  GlobalContentGroupBranch: "contentGroupId",
  GlobalContentGroupPlaylist: "contentGroupId",
  GlobalContentGroupArea: "contentGroupId",
  NewPhrases: "highlightId",
  SessionLogSaved: "sessionId",
};

/** The screen's `getId`, by which a navigator finds a screen that is already open. */
export function getIdReader(routeName: string) {
  const subject = (subjects as Record<string, string>)[routeName];
  if (!subject) return undefined;
  return ({ params }: { params?: object }): string | undefined => {
    const value = (params as Record<string, unknown> | undefined)?.[subject];
    return value === undefined ? undefined : String(value);
  };
}
