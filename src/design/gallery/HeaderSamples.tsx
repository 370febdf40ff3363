/*
 * Draws one header for each colour theme, followed by the title rows used in sheets. Each header
 * takes its background and text colours from the theme's header entry, and the language button on
 * it is coloured to match.
 */
import { View } from "react-native";
import { LanguageButton } from "#/design/buttons/LanguageButton";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { HeaderWrapper } from "#/design/headers/HeaderWrapper";
import { SubScreenHeaderText } from "#/design/text/AppText";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { headerVariables } from "#/design/tokens/sizes";
import { longWords } from "./longWords";
import { Sample } from "./Sample";

export function HeaderSamples() {
  // The button's background is white with an alpha value, so the theme's colour shines through and
  // one setting fits every theme: 33 is 51 of 255, or 20 percent, and 59 is 89 of 255, about 35
  // percent while pressed. The theme's name is both key and title, so a new theme shows up here by
  // itself. The second title row has a whole German sentence, to show a title that is too long for
  // one line beside its cancel button.
  return (
    <>
      {Object.entries(colorThemes).map(([name, { header }]) => (
        <HeaderWrapper
          key={name}
          darkHeader
          specialLittleStylingRules={{ backgroundColor: header.backgroundColor, marginBottom: 12 }}
        >
          <View
            style={{
              height: headerVariables.defaultHeight,
              flexDirection: "row",
              alignItems: "center",
              justifyContent: "space-between",
            }}
          >
            <SubScreenHeaderText style={{ color: header.textColor.normal }}>
              {name}
            </SubScreenHeaderText>
            <LanguageButton
              languageName="Ukrainian"
              accessibilityLabel="Ukrainian, change the language"
              buttonColors={{
                color: header.textColor.normal,
                backgroundColor: "#FFFFFF33",
                pressed: { color: header.textColor.pressed, backgroundColor: "#FFFFFF59" },
                disabled: { color: header.textColor.pressed, backgroundColor: "#FFFFFF33" },
              }}
            />
          </View>
        </HeaderWrapper>
      ))}
      <Sample title="Title rows of sheets" wide>
        <View style={{ backgroundColor: atomColors.N20Cultured, gap: 12 }}>
          <BottomSheetOrModalTitleRow title="Add to a list" onCancelPress={() => {}} />
          <BottomSheetOrModalTitleRow title={longWords.germanSentence} onCancelPress={() => {}} />
        </View>
      </Sample>
    </>
  );
}
