/*
 * Draws the gallery's page of pictures in three samples: marks, logos and named images first, then
 * large drawings, then the views for empty lists. The images come from the keys of `builtInImages`
 * and the drawings from the `pictures` array, so each list decides what its sample shows. The
 * component keeps no state and takes no props; `Sample` and `Row` do the layout.
 */
import { View } from "react-native";
import { AppleLogo } from "#/design/icons/AppleLogo";
import { FilledCheck } from "#/design/icons/FilledCheck";
import { GoogleLogo } from "#/design/icons/GoogleLogo";
import { LumaroMark } from "#/design/icons/LumaroMark";
import { MicrosoftLogo } from "#/design/icons/MicrosoftLogo";
import { AppImage } from "#/design/images/AppImage";
import { builtInImages } from "#/design/images/imageNames";
import { CarePicture } from "#/design/pictures/CarePicture";
import { CheckPicture } from "#/design/pictures/CheckPicture";
import { DonePicture } from "#/design/pictures/DonePicture";
import { ListPicture } from "#/design/pictures/ListPicture";
import { LockPicture } from "#/design/pictures/LockPicture";
import { MailPicture } from "#/design/pictures/MailPicture";
import { OfflinePicture } from "#/design/pictures/OfflinePicture";
import { SpeakPicture } from "#/design/pictures/SpeakPicture";
import { TalkPicture } from "#/design/pictures/TalkPicture";
import { TeamPicture } from "#/design/pictures/TeamPicture";
import { NoLanguagesFound } from "#/design/states/NoLanguagesFound";
import { NoPhrasesFound } from "#/design/states/NoPhrasesFound";
import { PhraseInitialEmptyState } from "#/design/states/PhraseInitialEmptyState";
import { atomColors } from "#/design/tokens/atomColors";
import { Row, Sample } from "./Sample";

/**
 * The position in this array is the React key below, which holds because the array never changes
 * at run time. Each entry has to take `width` and `height`, as all are drawn at 288 by 240.
 */
const pictures = [
  TalkPicture,
  SpeakPicture,
  CheckPicture,
  CarePicture,
  MailPicture,
  LockPicture,
  DonePicture,
  ListPicture,
  TeamPicture,
  OfflinePicture,
];

export function PictureSamples() {
  // The last sample is `wide`, so `Sample` gives it neither gutter nor gap. The `View` inside
  // therefore sets a gap of its own, 24, or the three empty states would touch.
  return (
    <>
      <Sample title="Marks and named pictures">
        <Row>
          <LumaroMark width={64} height={64} />
          <LumaroMark width={44} height={44} color={atomColors.T30Opal} />
        </Row>
        <Row>
          <FilledCheck />
          <GoogleLogo />
          <MicrosoftLogo />
          <AppleLogo />
        </Row>
        <Row>
          {Object.keys(builtInImages).map((name) => (
            <AppImage key={name} name={name} />
          ))}
        </Row>
      </Sample>
      <Sample title="Pictures">
        <Row>
          {pictures.map((Drawing, index) => (
            <Drawing key={index} width={288} height={240} />
          ))}
        </Row>
      </Sample>
      <Sample title="Nothing to show" wide>
        <View style={{ gap: 24 }}>
          <NoPhrasesFound searchTerm="Zahnarzt" />
          <NoLanguagesFound />
          <PhraseInitialEmptyState
            headerText="What would you like to say?"
            text="Search in more than 5,000 phrases."
          />
        </View>
      </Sample>
    </>
  );
}
