import type { RouteParams } from "./params";

type Subjects = { [Name in keyof RouteParams]?: keyof NonNullable<RouteParams[Name]> };

/** The param that says what a screen shows. Two playlists are two screens, the same one twice is one. */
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

/** Tells the navigators which of the open screens a route with these params means. */
export function getIdReader(routeName: string) {
  const subject = (subjects as Record<string, string>)[routeName];
  if (!subject) return undefined;
  return ({ params }: { params?: object }): string | undefined => {
    const value = (params as Record<string, unknown> | undefined)?.[subject];
    return value === undefined ? undefined : String(value);
  };
}
