/*
 * Shows the buttons of the design system in their variations, with one shared counter as proof
 * that a press arrives. The samples run from call to action buttons through text, round and
 * language buttons to the same shapes in the colours of every content theme. Enabled buttons share
 * one handler, so a press in any of the groups raises the number shown in the first.
 */
import Check from "lucide-react-native/icons/check";
import Mic from "lucide-react-native/icons/mic";
import Play from "lucide-react-native/icons/play";
import Settings from "lucide-react-native/icons/settings";
import Trash from "lucide-react-native/icons/trash-2";
import { useState } from "react";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { LanguageButton } from "#/design/buttons/LanguageButton";
import { PressableIcon } from "#/design/buttons/PressableIcon";
import { RoundButton } from "#/design/buttons/RoundButton";
import { TextButton } from "#/design/buttons/TextButton";
import { atomColors } from "#/design/tokens/atomColors";
import { colorThemes } from "#/design/themes/colorThemes";
import { longWords } from "./longWords";
import { Caption, Row, Sample } from "./Sample";

/**
 * Needs no props and keeps nothing outside itself. The gallery mounts one room at a time, so the
 * counter is back at 0 after a visit to another room.
 */
export function ButtonSamples() {
  // Shown only in the caption of the first sample. To check a button further down, press it and
  // scroll back up to see whether the number has grown.
  const [presses, setPresses] = useState(0);
  // Counts from the latest value and not from the one of this render. Two presses before the next
  // render take 3 to 5, where adding to presses itself would end at 4.
  const press = () => setPresses((count) => count + 1);
  // The disabled and loading samples get no handler, since they stand here for their looks. The
  // long German and the Arabic texts show how a button copes with width and with writing from
  // right to left. Icon buttons have no visible text, so each one carries an accessibilityLabel.
  // The last sample walks through colorThemes, so a theme added there gets its row without a
  // change here; its name serves as both the key and the button's text.
  return (
    <>
      <Sample title="Call to action">
        <CallToActionButton text="Continue" onPress={press} />
        <CallToActionButton
          text="Register"
          icon={Check}
          buttonVariation="secondary"
          onPress={press}
        />
        <CallToActionButton text="Delete account" colorProfile="destructive" onPress={press} />
        <CallToActionButton
          text="Keep it"
          colorProfile="destructive"
          buttonVariation="secondary"
          onPress={press}
        />
        <CallToActionButton text="Not yet" disabled />
        <CallToActionButton text="Signing in" loading />
        <CallToActionButton text={`${longWords.german} herunterladen`} onPress={press} />
        <CallToActionButton text={longWords.arabic} buttonVariation="secondary" onPress={press} />
        <Caption>Pressed {presses} times</Caption>
      </Sample>
      <Sample title="Text and round buttons">
        <Row>
          <TextButton text="Forgot password?" onPress={press} />
          <TextButton text="Skip" buttonVariation="secondary" onPress={press} />
          <TextButton text="Sign out" colorProfile="destructive" onPress={press} />
          <TextButton text="Resend" disabled />
        </Row>
        <Row>
          <RoundButton icon={Mic} accessibilityLabel="Record" onPress={press} />
          <RoundButton
            icon={Play}
            buttonVariation="secondary"
            accessibilityLabel="Play"
            onPress={press}
          />
          <RoundButton
            icon={Trash}
            colorProfile="destructive"
            accessibilityLabel="Delete"
            onPress={press}
          />
          <RoundButton icon={Mic} disabled accessibilityLabel="Record" />
          <RoundButton icon={Mic} loading accessibilityLabel="Record" />
          <PressableIcon iconWidth={24} accessibilityLabel="Settings" onPress={press}>
            {({ pressed }) => (
              <Settings
                width={24}
                height={24}
                color={pressed ? atomColors.N60SpanishGray : atomColors.N80Jet}
              />
            )}
          </PressableIcon>
        </Row>
        <Row>
          <LanguageButton languageName="Ukrainian" targetGender="Feminine" onPress={press} />
          <LanguageButton
            languageName={longWords.arabicShort}
            targetGender="Masculine"
            onPress={press}
          />
          <LanguageButton languageName="English" disabled />
        </Row>
        <ActivityIndicator size="large" text="Loading phrases" />
      </Sample>
      <Sample title="In the colours of content">
        {Object.entries(colorThemes).map(([name, theme]) => (
          <Row key={name}>
            <CallToActionButton text={name} colorTheme={theme.button} onPress={press} />
            <RoundButton
              icon={Play}
              colorTheme={theme.button}
              accessibilityLabel="Play"
              onPress={press}
            />
            <RoundButton
              icon={Play}
              colorTheme={theme.button}
              buttonVariation="secondary"
              accessibilityLabel="Play"
              onPress={press}
            />
          </Row>
        ))}
      </Sample>
    </>
  );
}
