import { StyleSheet, View } from "react-native";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppText } from "#/texts/appText";
import { LiveTranslateOutputBox } from "../box/LiveTranslateOutputBox";
import { type Side, useSides } from "../buttons/useSides";

const BOX_HEIGHT = 104;

interface HandsFreeBoxesProps {
  onType: (side: Side) => void;
  onPickLanguage: (role: LiveTranslateRole) => void;
}

/** Who is going to talk with whom. Whoever would rather type presses their side. */
export function HandsFreeBoxes({ onType, onPickLanguage }: HandsFreeBoxesProps) {
  const { driver, responder } = useSides();
  const labels = {
    driver: useAppText("liveTranslateSourceLanguageInput"),
    responder: useAppText("liveTranslateTargetLanguageInput"),
  };
  return (
    <View style={styles.row}>
      {[driver, responder].map((side) => {
        const { role, language, name, nativeName } = side;
        const canTranslate = language?.capabilities.machineTranslation === true;
        const pickLanguage = () => onPickLanguage(role);
        return (
          <LiveTranslateOutputBox
            key={role}
            role={role}
            isSourceLanguage={role === LiveTranslateRole.Driver}
            languageName={name || labels[role]}
            nativeLanguageName={role === LiveTranslateRole.Responder ? nativeName : undefined}
            languagePickerNumberOfLines={2}
            accessibilityLabel={labels[role]}
            missingLTSupport={!!language && !canTranslate}
            compactContent
            hideActionBar
            availableHeight={BOX_HEIGHT}
            numberOfBoxes={1}
            cornerRadius={20}
            outerMarginStyle={styles.box}
            onPressWhenEmpty={canTranslate ? () => onType(side) : pickLanguage}
            onLanguagePress={pickLanguage}
          />
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    ...pageColumn,
    flexDirection: "row",
    gap: 12,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  box: { flex: 1, minHeight: BOX_HEIGHT, marginLeft: 0, marginRight: 0, marginHorizontal: 0 },
});
