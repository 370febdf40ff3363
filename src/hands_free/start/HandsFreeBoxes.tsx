import { Pressable, StyleSheet, View } from "react-native";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppText } from "#/texts/appText";
import { BoxText } from "#/live_translate/box/BoxText";
import { BoxTitle } from "#/live_translate/box/BoxTitle";
import { useBoxHint } from "#/live_translate/box/boxTexts";
import { type Side, useSides } from "#/live_translate/buttons/useSides";
import { getLiveTranslateRoleColors } from "#/live_translate/look/roleColors";

interface HandsFreeBoxesProps {
  onType: (side: Side) => void;
  onPickLanguage: (role: LiveTranslateRole) => void;
}

/** The languages of both sides. A press on a box opens typed input. */
export function HandsFreeBoxes({ onType, onPickLanguage }: HandsFreeBoxesProps) {
  const { driver, responder } = useSides();
  const labels = {
    driver: useAppText("liveTranslateSourceLanguageInput"),
    responder: useAppText("liveTranslateTargetLanguageInput"),
  };
  return (
    <View style={styles.row}>
      {[driver, responder].map((side) => (
        <HandsFreeBox
          key={side.role}
          side={side}
          label={labels[side.role]}
          onType={() => onType(side)}
          onPickLanguage={() => onPickLanguage(side.role)}
        />
      ))}
    </View>
  );
}

interface HandsFreeBoxProps {
  side: Side;
  label: string;
  onType: () => void;
  onPickLanguage: () => void;
}

function HandsFreeBox({ side, label, onType, onPickLanguage }: HandsFreeBoxProps) {
  const { role, language, name, nativeName } = side;
  const canTranslate = language?.capabilities.machineTranslation === true;
  const isMissing = !!language && !canTranslate;
  const colors = getLiveTranslateRoleColors(role, isMissing);
  const hint = useBoxHint(role, language, isMissing);
  const press = canTranslate ? onType : onPickLanguage;
  // In large text the boxes wrap below each other.
  const minWidth = useScaledFontSize(19 / 15).fontSize * 6;
  return (
    // For touch only: screen readers and keyboards use the controls inside.
    <Pressable
      accessible={false}
      focusable={false}
      tabIndex={-1}
      onPress={press}
      testID={`live-translate-${role}`}
      style={[styles.box, { minWidth, backgroundColor: colors.backgroundColor }]}
    >
      <BoxTitle
        languageName={name || label}
        nativeLanguageName={hasRoom(side) ? nativeName : undefined}
        numberOfLines={2}
        color={colors.actionIconColor}
        onLanguagePress={onPickLanguage}
      />
      <BoxText
        text=""
        colors={colors}
        placeholder={hint.text}
        placeholderLanguage={hint.culture}
        centerPlaceholder={isMissing}
        accessibilityLabel={label}
        onEmptyPress={press}
      />
    </Pressable>
  );
}

/** Two long names don't fit into half a phone's width, and the hint below is in the patient's language anyway. */
const hasRoom = ({ role, name, nativeName }: Side) =>
  role === LiveTranslateRole.Responder && name.length + nativeName.length <= 24;

const styles = StyleSheet.create({
  row: {
    ...pageColumn,
    flexDirection: "row",
    flexWrap: "wrap",
    gap: 12,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  box: { flex: 1, minHeight: 104, paddingHorizontal: 16, paddingBottom: 12, borderRadius: 20 },
});
