/*
 * Shows the text components and the colour tokens on one gallery page. The first sample mixes
 * plain phrases with the entries of `longWords`, so that wrapping, shrinking and other scripts can
 * be seen side by side. The second draws one strip per colour family, reading the steps straight
 * from `atomColors`, so a token added to a listed family appears by itself.
 */
import { View } from "react-native";
import {
  AppTextBoldPrimary,
  AppTextBoldSecondary,
  AppTextHeaderBold,
  AppTextHeaderSecondary,
  AppTextPrimary,
  AppTextSecondary,
  SubScreenHeaderText,
  TabScreenHeaderText,
} from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { longWords } from "./longWords";
import { Caption, Row, Sample } from "./Sample";

/**
 * Prefixes of the token names, one strip each and in this order. The pattern asks for a digit
 * right after the prefix, which keeps B and BR apart: `B90LapisLazuli` matches `^B\d`, while a
 * name that starts with BR and a digit matches only `^BR\d`. A new family has to be added here to
 * be seen.
 */
const families = ["T", "R", "Y", "P", "B", "BR", "N"];

export function TextSamples() {
  return (
    <>
      <Sample title="Text">
        <TabScreenHeaderText>Live translate</TabScreenHeaderText>
        <SubScreenHeaderText big>{longWords.germanSentence}</SubScreenHeaderText>
        <SubScreenHeaderText>Choose a language</SubScreenHeaderText>
        <AppTextHeaderBold>
          One line that shrinks until it fits: {longWords.german}
        </AppTextHeaderBold>
        <AppTextHeaderSecondary>A smaller header</AppTextHeaderSecondary>
        <AppTextBoldSecondary>Do you have any pain?</AppTextBoldSecondary>
        <AppTextSecondary>Where does it hurt? Please show me with your hand.</AppTextSecondary>
        <AppTextSecondary>{longWords.arabic}</AppTextSecondary>
        <AppTextSecondary>{longWords.thai}</AppTextSecondary>
        <View style={{ backgroundColor: atomColors.T90Skobeloff, borderRadius: 8, padding: 16 }}>
          <AppTextBoldPrimary>On dark surfaces</AppTextBoldPrimary>
          <AppTextPrimary>Text is white.</AppTextPrimary>
        </View>
      </Sample>
      <Sample title="Colours">
        {families.map((family) => (
          <View key={family} style={{ flexDirection: "row", borderRadius: 8, overflow: "hidden" }}>
            {Object.entries(atomColors)
              .filter(([name]) => new RegExp(`^${family}\\d`).test(name))
              .map(([name, color]) => (
                <View key={name} style={{ flex: 1, height: 32, backgroundColor: color }} />
              ))}
          </View>
        ))}
        <Row>
          <Caption>Steps 10 to 100 of teal, red, yellow, pink, blue, brown and neutral.</Caption>
        </Row>
      </Sample>
    </>
  );
}
