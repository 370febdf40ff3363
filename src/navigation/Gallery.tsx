import { isDevelopmentMode } from "#/services/environment";
import { galleryScreen } from "./screens";
import { StackOfScreens } from "./StackOfScreens";
import { getWantedAddress } from "./wantedAddress";
import { GALLERY } from "./webLinkingConfig";

export const isGalleryAddress =
  isDevelopmentMode() && /^\/gallery\/?(\?|$)/.test(getWantedAddress() ?? "");

/** Shows all design components to developers, without an account. */
export function Gallery() {
  return (
    <StackOfScreens
      screens={{ [GALLERY]: { view: galleryScreen } }}
      initialRouteName={GALLERY}
      getOptions={() => ({ animation: "none" })}
    />
  );
}
