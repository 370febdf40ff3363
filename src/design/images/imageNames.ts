/*
 * Ties each name for a built-in picture to the component that draws it, and derives the type of
 * valid names from the same table.
 */
import CircleMinus from "lucide-react-native/icons/circle-minus";
import Eye from "lucide-react-native/icons/eye";
import EyeOff from "lucide-react-native/icons/eye-off";
import GripVertical from "lucide-react-native/icons/grip-vertical";
import Info from "lucide-react-native/icons/info";
import type { Icon } from "#/design/icons/Icon";
import { ClinicPlaylistPicture } from "#/design/icons/ClinicPlaylistPicture";
import { LumaroMark } from "#/design/icons/LumaroMark";
import { PlaylistPicture } from "#/design/icons/PlaylistPicture";

/** The pictures that code and backend data call by name. */
export const builtInImages = {
  PLAYLIST: PlaylistPicture,
  CLINIC_PLAYLIST: ClinicPlaylistPicture,
  INFO: Info,
  DASH_CIRCLE: CircleMinus,
  EYE: Eye,
  EYE_SLASH: EyeOff,
  DRAG_HANDLE: GripVertical,
  LMR_LARGE_LIGHT_TEAL: LumaroMark,
} satisfies Record<string, Icon>;

/**
 * `satisfies` checks the entries without widening the table, so this is the union of its exact
 * keys and not just `string`.
 */
export type ImageName = keyof typeof builtInImages;
