/*
 * Draws the pressable line of a phrase: small marks in front, the text with an optional
 * instruction below it, and a glyph at the end that tells what a press does. Openness isn't passed
 * as a flag: the line counts as open exactly when it gets colors. A press on a usable phrase goes
 * to the list through onToggleExpand, while a disabled one explains itself and logs the press. The
 * text follows the gender in the store, and the marks look up there whether the phrase has images.
 */
import Award from "lucide-react-native/icons/award";
import ChevronUp from "lucide-react-native/icons/chevron-up";
import ClipboardList from "lucide-react-native/icons/clipboard-list";
import ImageIcon from "lucide-react-native/icons/image";
import Info from "lucide-react-native/icons/info";
import Lightbulb from "lucide-react-native/icons/lightbulb";
import Play from "lucide-react-native/icons/play";
import TriangleAlert from "lucide-react-native/icons/triangle-alert";
import { Pressable, StyleSheet, View } from "react-native";
import type { Icon } from "#/design/icons/Icon";
import { WarningDiamond } from "#/design/icons/WarningDiamond";
import { AppTextSecondary } from "#/design/text/AppText";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { theme } from "#/design/tokens/theme";
import { AmplitudeLogTypes, amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { selectTargetGender, selectTargetLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { selectLabelImages } from "#/texts/labelImagesSection";
import { explainMissingTranslation } from "./explanations";
import { getGenderedVariant } from "./genderedVariant";
import type { PhraseColors } from "./phraseColors";
import { phraseStyles } from "./phraseStyles";
import type { PhraseWrapperProps } from "./PhraseWrapperProps";

/**
 * PhraseWrapper passes colors only for a phrase that isn't disabled, so the two states don't meet
 * here. Where both are tested, isDisabled is tested first and wins.
 */
interface PhraseLineProps extends PhraseWrapperProps {
  /** It has no verified translation, and machine translation isn't allowed. */
  isDisabled: boolean;
  /** While it is open. */
  colors?: PhraseColors;
}

const MARK_SIZE = 18;

/** The phrase in the user's language, which is always visible. */
export function PhraseLine(props: PhraseLineProps) {
  const { localizedPhrase, isDisabled, colors, isTutorial } = props;
  const { id, variants, instructionVariants } = localizedPhrase;
  const gender = useAppSelector(selectTargetGender);
  const { normal } = useColorTheme(props.specificColorTheme).content.iconColor.icon;
  // Stays undefined if no variant is found; the line then has neither text nor label, but still
  // draws.
  const text = getGenderedVariant(variants, gender)?.text;
  // A disabled phrase can't be opened, so its instruction would be of no use and is left out.
  const instruction = isDisabled ? undefined : getGenderedVariant(instructionVariants, gender);
  // Info for a disabled phrase, ChevronUp to close an open one, Play to open a closed one. The
  // order of the tests matters, as the choice also decides below whether the glyph is filled.
  const EndIcon = isDisabled ? Info : colors ? ChevronUp : Play;
  const endColor = isDisabled ? theme.text.pale : (colors?.icon ?? normal);
  const textColor = isDisabled ? theme.text.pale : (colors?.paleText ?? atomColors.N90EerieBlack);

  // A long press opens the playlist sheet, except in a tutorial or on a disabled phrase, where it
  // has no handler. The collapsed and grey styles apply only while closed, because the open phrase
  // gets its background from the wrapper around it.
  return (
    <Pressable
      role="menuitem"
      aria-label={text}
      aria-expanded={!!colors}
      onPress={() => (isDisabled ? explainDisabledPhrase(id) : props.onToggleExpand(id))}
      onLongPress={isDisabled || isTutorial ? undefined : () => props.openPlaylistBottomSheet(id)}
      style={({ pressed }) => [
        phraseStyles.row,
        !colors && phraseStyles.collapsed,
        !colors && (isDisabled || pressed) && styles.grey,
      ]}
    >
      <Marks {...props} />
      <View style={styles.texts}>
        <AppTextSecondary fontSizeMultiplier={1.1} selectable={false} style={{ color: textColor }}>
          {text}
        </AppTextSecondary>
        {instruction ? (
          <View style={styles.instruction}>
            <Lightbulb width={16} height={16} color={textColor} />
            <AppTextSecondary
              fontSizeMultiplier={0.9}
              selectable={false}
              style={[phraseStyles.notice, styles.instructionText, { color: textColor }]}
            >
              {instruction.text}
            </AppTextSecondary>
          </View>
        ) : null}
      </View>
      <EndIcon
        width={20}
        height={20}
        color={endColor}
        {...(EndIcon === Play && { fill: endColor })}
      />
    </Pressable>
  );
}

/**
 * Collects the icons first and draws them afterwards, so that a line without marks has no empty
 * row with a margin. For example, a new and sensitive phrase with images shows Award,
 * TriangleAlert and ImageIcon while closed, and only Award once open.
 */
function Marks({ localizedPhrase, isDisabled, colors, ...props }: PhraseLineProps) {
  const { id, sensitive, isEvaluationPhrase } = localizedPhrase;
  // Reduced to a boolean, so a changed list of images draws the marks again only if the answer
  // changes. A missing entry and an empty list both count as no images.
  const hasImages = useAppSelector((state) => !!selectLabelImages(state)?.[id]?.length);
  const marks: [Icon, color: string][] = [];
  // The warning replaces all other marks: none of them matters for a phrase that can't be used.
  if (isDisabled) marks.push([WarningDiamond, theme.text.pale]);
  else {
    if (props.isNewPhrase) marks.push([Award, atomColors.P80LMRPinkDark]);
    // Once open, the phrase itself shows the rest.
    if (sensitive && !colors) marks.push([TriangleAlert, atomColors.Y100GoldenBrown]);
    if (props.showEvaluationInfo && isEvaluationPhrase && !colors)
      marks.push([ClipboardList, theme.text.pale]);
    if (hasImages && !colors) marks.push([ImageIcon, theme.text.pale]);
  }
  // An empty View would still push the text aside by its right margin of 10.
  if (marks.length === 0) return null;
  // The position can serve as key because the icons keep no state of their own. In an open phrase
  // the pale text colour overrides the colour chosen with the mark.
  return (
    <View {...hiddenFromScreenreadersProps} style={styles.marks}>
      {marks.map(([Mark, color], place) => (
        <Mark key={place} width={MARK_SIZE} height={MARK_SIZE} color={colors?.paleText ?? color} />
      ))}
    </View>
  );
}

function explainDisabledPhrase(phraseId: number): void {
  explainMissingTranslation();
  // Runs from a press, outside rendering, where hooks can't be called; hence the direct read of
  // the store. The result of the log isn't awaited, so the explanation doesn't depend on it.
  void amplitudeLogger.log(AmplitudeLogTypes.DISABLED_PHRASE_PRESSED, {
    phraseId,
    targetLanguageCode: selectTargetLanguage(getStore().getState())?.languageCode,
  });
}

const styles = StyleSheet.create({
  grey: { backgroundColor: atomColors.N30Platinum },
  texts: { flex: 1, gap: 4, paddingRight: 16 },
  instruction: { flexDirection: "row", alignItems: "center", gap: 6 },
  instructionText: { flexShrink: 1 },
  marks: { flexDirection: "row", gap: 6, marginRight: 10 },
});
