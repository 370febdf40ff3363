import { StyleSheet, View } from "react-native";
import { MenuSection } from "#/design/cards/MenuSection";
import { Page } from "#/design/page/Page";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import {
  normalizeLiveTranslateResponseSpeed,
  selectLiveTranslateResponseSpeed,
  setLiveTranslateResponseSpeed,
} from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { LiveTranslateAutoplaySettingsItems } from "./LiveTranslateAutoplaySettingsItems";
import { OptionField, type OptionStyles } from "./OptionField";
import { PlaybackSpeedItem } from "./PlaybackSpeedItem";

const optionStyles: OptionStyles = {
  selectedBackground: atomColors.T10MintCream,
  selectedBorder: atomColors.T70PersianGreen,
  selectedText: atomColors.T90Skobeloff,
  idleBackground: atomColors.N10White,
  idleBorder: atomColors.N30Platinum,
  idleText: atomColors.N70DavysGray,
};

/** The settings that can be opened from a live translation. */
export function LiveTranslateSettings() {
  const dispatch = useAppDispatch();
  const options = [
    { label: useAppText("liveTranslate_responseSpeedFaster"), value: "faster" },
    { label: useAppText("liveTranslate_responseSpeedBalanced"), value: "balanced" },
    { label: useAppText("liveTranslate_responseSpeedMoreComplete"), value: "moreComplete" },
  ];
  return (
    <Page edgeToEdge>
      <MenuSection title={useAppText("audio")}>
        <LiveTranslateAutoplaySettingsItems />
        <PlaybackSpeedItem />
      </MenuSection>
      <MenuSection title={useAppText("liveTranslate")}>
        <View style={styles.field}>
          <OptionField
            label={useAppText("liveTranslate_responseSpeed")}
            options={options}
            selectedValue={useAppSelector(selectLiveTranslateResponseSpeed) as string}
            optionStyles={optionStyles}
            onSelect={(speed) =>
              dispatch(setLiveTranslateResponseSpeed(normalizeLiveTranslateResponseSpeed(speed)))
            }
          />
        </View>
      </MenuSection>
    </Page>
  );
}

const styles = StyleSheet.create({
  field: { marginTop: 12, marginHorizontal: designSystemSizes.layout.gutter },
});
