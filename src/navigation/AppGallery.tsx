import { GalleryScreen } from "#/design/gallery/GalleryScreen";
import { LiveTranslateSamples } from "#/live_translate/look/LiveTranslateSamples";

const rooms = { "Live translate": LiveTranslateSamples };

/** The design's components and those that the app's rooms share. */
export function AppGallery() {
  return <GalleryScreen moreRooms={rooms} />;
}
