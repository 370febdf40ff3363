/*
 * Shows pills, cards, menu rows and notes with made-up content, so that their states can be
 * compared side by side. Selection, slider and note visibility work through local state, while the
 * other presses lead to a handler that does nothing. Pills and small cards share one selection,
 * which ties the first two samples together.
 */
import Bell from "lucide-react-native/icons/bell";
import HeartPulse from "lucide-react-native/icons/heart-pulse";
import Languages from "lucide-react-native/icons/languages";
import Mars from "lucide-react-native/icons/mars";
import User from "lucide-react-native/icons/user";
import Venus from "lucide-react-native/icons/venus";
import { useState } from "react";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { DetailedMenuItem } from "#/design/cards/DetailedMenuItem";
import { IconBackground } from "#/design/cards/IconBackground";
import { InfoBox } from "#/design/cards/InfoBox";
import { MediumCard } from "#/design/cards/MediumCard";
import { MenuSection } from "#/design/cards/MenuSection";
import { Pill } from "#/design/cards/Pill";
import { Pills } from "#/design/cards/Pills";
import { PlainMenuItem } from "#/design/cards/PlainMenuItem";
import { SliderMenuItem } from "#/design/cards/SliderMenuItem";
import { SmallCard } from "#/design/cards/SmallCard";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { longWords } from "./longWords";
import { Row, Sample } from "./Sample";

/**
 * The title is at once the text, the React key and the value compared with the selection, so no
 * two entries may have the same one. The last entry has a long German word for a title, to show
 * how a narrow card wraps or shortens it.
 */
const genders = [
  { title: "Woman", icon: Venus },
  { title: "Man", icon: Mars },
  { title: longWords.german, icon: User },
];

/**
 * The state lives only as long as this room is mounted, so choosing another room in the gallery
 * and coming back restores the starting values.
 */
export function CardSamples() {
  // Holds a title or label, not an index, because two different lists read it. "Woman" and the
  // long German word appear in both, so choosing either marks a pill and a card. "Emergency"
  // exists only as a pill and leaves the cards unmarked, and "Man" does the reverse.
  const [chosen, setChosen] = useState("Woman");
  // Feeds nothing but the slider row, both its position and its text. It starts at the row's
  // minimum of 1 and moves in steps of 0.1 up to 2. Unlike the slider at the top of the gallery,
  // it leaves the app's text size alone.
  const [speed, setSpeed] = useState(1);
  // The first note stays mounted and is told to hide, losing its text in the same render. That
  // shows how the box behaves when its message is gone the moment it starts to hide, as happens
  // when a form clears its error.
  const [hidden, setHidden] = useState(false);
  // Gives cards and rows a handler, so they can be shown as pressable without leading anywhere.
  const nothing = () => {};
  // A few pieces are left without a handler on purpose of the display: the small pill, the
  // disabled card and the row with its detail on a second line. They show the components with that
  // prop omitted, so it has to remain optional there.
  return (
    <>
      <Sample title="Pills">
        <Pills>
          {["Woman", "Emergency", "Surgery", longWords.german].map((label) => (
            <Pill
              key={label}
              label={label}
              selected={label === chosen}
              onSelected={() => setChosen(label)}
              pressedBorderColor={atomColors.T60LMRTealLight}
            />
          ))}
          <Pill label="small" small icon={HeartPulse} capitalize />
        </Pills>
      </Sample>
      <Sample title="Cards">
        <MediumCard
          title="Tell us about a mistake"
          description="A translation is wrong or a recording is hard to understand."
          icon={
            <IconBackground size={56} backgroundColor={atomColors.T20LightCyan}>
              <Languages width={28} height={28} color={atomColors.T90Skobeloff} />
            </IconBackground>
          }
          onPress={nothing}
        />
        <MediumCard
          highlight
          title="New: 120 phrases for the maternity ward"
          description="Now in Ukrainian, Tigrinya and Dari."
          icon={
            <IconBackground size={56} backgroundColor={atomColors.N10White}>
              <Bell width={28} height={28} color={atomColors.B90LapisLazuli} />
            </IconBackground>
          }
          footer={<AppTextSecondary fontSizeMultiplier={0.8}>Yesterday</AppTextSecondary>}
          onPress={nothing}
        />
        <Row>
          {genders.map(({ title, icon }) => (
            <SmallCard
              key={title}
              title={title}
              icon={icon}
              selected={title === chosen}
              onPress={() => setChosen(title)}
            />
          ))}
          <SmallCard title="Not offered" icon={User} disabled />
        </Row>
      </Sample>
      <MenuSection title="Menu rows">
        <PlainMenuItem
          text="Profile"
          icon={<User width={24} height={24} color={atomColors.N80Jet} />}
          onPressed={nothing}
        />
        <PlainMenuItem text="Switched off" disabled onPressed={nothing} />
        <DetailedMenuItem
          text="App language"
          detail="Українська"
          icon={<Languages width={24} height={24} color={atomColors.N80Jet} />}
          onPressed={nothing}
          buttonAccessibilityLabel="Change the language"
        />
        <DetailedMenuItem
          text="Clinic"
          detail="Emergency room"
          chevronColorTheme="blue"
          showActionIndicator
          onPressed={nothing}
        />
        <DetailedMenuItem
          text={longWords.german}
          detail="Klinikum Nürnberg"
          subtext="Since Monday"
          showDetailOnSecondRow
        />
        <SliderMenuItem
          text={`Text size: ${speed}`}
          currentValue={speed}
          updateValue={setSpeed}
          minimumValue={1}
          maximumValue={2}
          step={0.1}
        />
      </MenuSection>
      <Sample title="Notes">
        <InfoBox
          backgroundColor="R10"
          hide={hidden}
          text={hidden ? "" : "User name or password is wrong. Please try again."}
        />
        <InfoBox
          backgroundColor="T10"
          title="Good to know"
          text="Your recordings stay on this phone."
        />
        <CallToActionButton
          text="Hide or show the note"
          buttonVariation="secondary"
          onPress={() => setHidden(!hidden)}
        />
      </Sample>
    </>
  );
}
