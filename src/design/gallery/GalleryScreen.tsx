/*
 * Shows one room of samples at a time, picked through a row of pills. The rooms are a map from
 * name to component, and that name is the pill's label, its key and the value kept as the
 * selection. The slider above the samples writes the text scale to the app's store, so it reaches
 * beyond this screen.
 */
import { useState, type ComponentType } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { selectTextScaleMultiplier, setTextScaleMultiplier } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { Pill } from "#/design/cards/Pill";
import { Pills } from "#/design/cards/Pills";
import { SliderMenuItem } from "#/design/cards/SliderMenuItem";
import { OverlaysDemo } from "#/design/overlays/OverlaysDemo";
import { TabScreenHeaderText } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { ButtonSamples } from "./ButtonSamples";
import { CardSamples } from "./CardSamples";
import { HeaderSamples } from "./HeaderSamples";
import { InputSamples } from "./InputSamples";
import { PictureSamples } from "./PictureSamples";
import { TextSamples } from "./TextSamples";

type Rooms = Record<string, ComponentType>;

/**
 * The order of the entries is the order of the pills.
 */
const ownRooms: Rooms = {
  Text: TextSamples,
  Buttons: ButtonSamples,
  Inputs: InputSamples,
  Cards: CardSamples,
  Headers: HeaderSamples,
  Overlays: OverlaysDemo,
  Pictures: PictureSamples,
};

interface GalleryScreenProps {
  /** Pieces that stand on higher floors. */
  moreRooms?: Rooms;
}

/** Every component in its states, for development builds. */
export function GalleryScreen({ moreRooms }: GalleryScreenProps) {
  // Later entries win, so a room passed in under an existing name replaces the built-in one but
  // keeps its place in the row. Without moreRooms the spread adds nothing.
  const rooms = { ...ownRooms, ...moreRooms };
  const [room, setRoom] = useState("Text");
  const dispatch = useAppDispatch();
  const textScale = useAppSelector(selectTextScaleMultiplier);
  // The selection is a plain string, so the chosen room can be absent if moreRooms changes; the
  // text samples step in then. The capital letter matters, since JSX takes a lowercase name for a
  // built-in element.
  const Samples = rooms[room] ?? TextSamples;
  // Taps are let through while the keyboard is up, so a button in the input room reacts to the
  // first press.
  return (
    <ScrollView
      style={styles.screen}
      contentContainerStyle={styles.content}
      keyboardShouldPersistTaps="handled"
    >
      <View style={styles.inset}>
        <TabScreenHeaderText>Gallery</TabScreenHeaderText>
        <Pills>
          {Object.keys(rooms).map((name) => (
            <Pill
              key={name}
              label={name}
              selected={name === room}
              onSelected={() => setRoom(name)}
            />
          ))}
        </Pills>
      </View>
      <SliderMenuItem
        text={`Text size ${textScale}`}
        currentValue={textScale}
        updateValue={(value) => dispatch(setTextScaleMultiplier(value))}
        minimumValue={1}
        maximumValue={2}
        step={0.1}
      />
      <Samples />
    </ScrollView>
  );
}

/**
 * The inset belongs to the title and pills only; the slider and the samples are placed outside it.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: atomColors.N10White },
  content: { width: "100%", maxWidth: 900, alignSelf: "center", paddingVertical: 24 },
  inset: { paddingHorizontal: 20, gap: 12 },
});
