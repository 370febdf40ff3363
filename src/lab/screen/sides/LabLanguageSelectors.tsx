/*
 * Shows the two languages of a conversation either as a pair of buttons or, when a text's language
 * was not recognized, as a question with two radio options. The flag selectionRequired switches
 * between them, and both report the pressed side through the same onPress. What a press means is
 * therefore up to the parent, which also holds the selected side.
 */
import Check from "lucide-react-native/icons/check";
import { Pressable, StyleSheet, View } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { LanguageButton } from "#/design/buttons/LanguageButton";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import type { SideIndex } from "#/offline/contract/labSettings";
import { bothSides, type LanguagePair, sideColors } from "./sideLook";

interface LabLanguageSelectorsProps {
  languagePair: LanguagePair;
  /** The user is asked which language a text is in. */
  selectionRequired: boolean;
  selectedSide?: SideIndex;
  disabled: boolean;
  onPress: (side: SideIndex) => void;
}

/**
 * Used three times, as the visible text, the announcement and the name of the radio group, so that
 * they agree.
 */
const QUESTION = "Language not recognized, select one language";
/**
 * Indexed by side, so the order must match that of the language pair.
 */
const labels = ["First language", "Second language"] as const;

/**
 * Announced stays mounted in both cases and only its text comes and goes; the question is thus a
 * change within an existing element, not a new one.
 */
export function LabLanguageSelectors(props: LabLanguageSelectorsProps) {
  const { selectionRequired } = props;
  return (
    <View>
      <Announced text={selectionRequired ? QUESTION : undefined}>
        {selectionRequired && (
          <AppTextSecondary language="en" maxFontSizeMultiplier={1.3} style={styles.question}>
            {QUESTION}
          </AppTextSecondary>
        )}
      </Announced>
      {selectionRequired ? <LanguageChoice {...props} /> : <BothLanguages {...props} />}
    </View>
  );
}

/**
 * The accessibility label tells the place, first or second, because the language name alone
 * doesn't say which side the button belongs to.
 */
function BothLanguages({ languagePair, disabled, onPress }: LabLanguageSelectorsProps) {
  return (
    <View style={styles.row}>
      {bothSides.map((side) => (
        <View key={side} style={styles.place}>
          <View style={styles.name}>
            <LanguageButton
              languageName={languagePair[side].name}
              accessibilityLabel={labels[side]}
              buttonColors={sideColors[side]}
              disabled={disabled}
              onPress={() => onPress(side)}
            />
          </View>
        </View>
      ))}
    </View>
  );
}

/**
 * Here the Pressable takes the press and carries the radio role; the LanguageButton inside gets no
 * onPress and serves to show the name in the side's colours.
 */
function LanguageChoice(props: LabLanguageSelectorsProps) {
  const { languagePair, selectedSide, disabled, onPress } = props;
  return (
    <View role="radiogroup" aria-label={QUESTION} style={[styles.row, styles.options]}>
      {bothSides.map((side) => {
        const colors = sideColors[side];
        const { name } = languagePair[side];
        // Compared strictly, so side 0 can be selected and an undefined selectedSide leaves both
        // options unchecked.
        const isSelected = selectedSide === side;
        // The selected option borrows the side's pressed background, which sets it apart while
        // keeping the colours of its side.
        const { backgroundColor } = isSelected ? colors.pressed : colors;
        return (
          <Pressable
            key={side}
            role="radio"
            aria-label={`Select ${name} as source language`}
            aria-checked={isSelected}
            aria-disabled={disabled || undefined}
            disabled={disabled}
            testID={`lab-language-side-${side}`}
            onPress={() => onPress(side)}
            style={[styles.option, { backgroundColor }, isSelected && styles.selected]}
          >
            <LanguageButton showOnlyAsText languageName={name} buttonColors={colors} />
            {/* Always there, so that a choice moves nothing. */}
            <Check width={18} height={18} color={isSelected ? colors.color : "transparent"} />
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * Each option starts with a transparent border as wide as the selected one, so selecting only
 * colours it. With a minimum width of 40 % two options fit in a row; since they may grow to the
 * full width, a long name can wrap its option onto a line of its own.
 */
const styles = StyleSheet.create({
  row: { flexDirection: "row", gap: 8 },
  place: { flex: 1, minWidth: 0, alignItems: "center" },
  name: { maxWidth: "100%", flexShrink: 1 },
  question: {
    paddingTop: 12,
    paddingBottom: 8,
    textAlign: "center",
    color: atomColors.N90EerieBlack,
  },
  // Beside each other, or one below the other where a name needs the room.
  options: { flexWrap: "wrap" },
  option: {
    flexGrow: 1,
    minWidth: "40%",
    maxWidth: "100%",
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 8,
    paddingHorizontal: 8,
    borderWidth: 2,
    borderRadius: 16,
    borderColor: "transparent",
  },
  selected: { borderColor: atomColors.T80LMRTealDark },
});
