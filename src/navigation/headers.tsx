import type { StackHeaderProps as NavigatorHeaderProps } from "@react-navigation/stack";
import type { ReactNode } from "react";
import { GenericHeaderSetting } from "#/design/headers/GenericHeaderSetting";
import { GlobalOverlayHeaderSetting } from "#/design/headers/GlobalOverlayHeaderSetting";
import type { StackHeaderOptions, StackHeaderProps } from "#/design/headers/StackHeaderOptions";
import { PlaylistHeader } from "#/library/listHeader/PlaylistHeader";
import { LiveTranslateHeader } from "#/live_translate/header/LiveTranslateHeader";
import { SceneHeader } from "./Scene";

/** Navigators pass all options of a screen to its header, including our own ones. */
const drawnBy =
  (Header: (props: StackHeaderProps) => ReactNode) =>
  ({ options, route }: NavigatorHeaderProps) => (
    <SceneHeader>
      <Header options={options as StackHeaderOptions} route={route} />
    </SceneHeader>
  );

/** The kinds of header that the tables of screens name. */
export const headers = {
  generic: drawnBy(GenericHeaderSetting),
  overlay: drawnBy(GlobalOverlayHeaderSetting),
  playlist: drawnBy(PlaylistHeader),
  liveTranslate: drawnBy(LiveTranslateHeader),
};
export type HeaderKind = keyof typeof headers;
