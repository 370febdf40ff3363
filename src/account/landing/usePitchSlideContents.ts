import type { ComponentType } from "react";
import { CarePicture } from "#/design/pictures/CarePicture";
import { CheckPicture } from "#/design/pictures/CheckPicture";
import { TalkPicture } from "#/design/pictures/TalkPicture";
import { useAppText } from "#/texts/appText";

interface SlideImage {
  Picture: ComponentType<{ width: number; height: number }>;
  width: number;
  height: number;
}
export interface PitchSlide {
  title: string;
  image: SlideImage;
}

/** Drawings have no size of their own; up to this one their lines look right. */
const image = (Picture: SlideImage["Picture"]): SlideImage => ({
  Picture,
  width: 504,
  height: 420,
});
const talk = image(TalkPicture);
const check = image(CheckPicture);
const care = image(CarePicture);

/** What the app is good for, in three pictures. */
export function usePitchSlideContents(): PitchSlide[] {
  return [
    { title: useAppText("pitchSlide_AITranslation"), image: talk },
    { title: useAppText("pitchSlide_checkTranslationAccuracy"), image: check },
    { title: useAppText("pitchSlide_manageRoutineCare"), image: care },
  ];
}
