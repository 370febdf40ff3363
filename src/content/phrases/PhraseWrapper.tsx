/*
 * Decides whether a phrase can be used and whether it is open, and puts together its parts: the
 * line, and below it the opened phrase, the warning and the replies. The verified translation
 * settles most of it: it determines the colours and, together with the organization's settings,
 * whether the phrase is disabled. The parts get these decisions as props, so they agree with each
 * other.
 */
import { StyleSheet, View } from "react-native";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { pageColumn } from "#/design/tokens/sizes";
import { selectShowLiveTranslatePhrases } from "#/organization/useOrganizationSettings";
import { selectTargetGender, selectTargetLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getGenderedVariant } from "./genderedVariant";
import { OpenedPhrase } from "./OpenedPhrase";
import { PhraseLine } from "./PhraseLine";
import { getPhraseColors } from "./phraseColors";
import type { PhraseWrapperProps } from "./PhraseWrapperProps";
import { Replies } from "./Replies";
import { SensitiveWarning } from "./SensitiveWarning";

/** One phrase in a list. Open, it shows and says what the patient is to hear, and what they can answer. */
export function PhraseWrapper(props: PhraseWrapperProps) {
  const { localizedPhrase, targetPhrase, expanded, specificColorTheme } = props;
  const { id, variants, replies, sensitive, supportsLiveTranslateReply } = localizedPhrase;
  const gender = useAppSelector(selectTargetGender);
  // Missing if there is no target phrase, or if that phrase has no variant to offer. Both cases
  // count as unverified.
  const targetVariant = getGenderedVariant(targetPhrase?.variants, gender);
  const isVerified = targetVariant !== undefined;
  // A verified phrase is usable whatever the settings. An unverified one is disabled unless live
  // translated phrases are shown for the current target language.
  const isDisabled = useAppSelector(
    (state) => !isVerified && !selectShowLiveTranslatePhrases(state, selectTargetLanguage(state)),
  );
  const theme = useColorTheme(specificColorTheme);

  // The list may mark a disabled phrase as expanded, for instance after a change of the target
  // language; it is drawn closed all the same.
  const isOpen = expanded && !isDisabled;
  const { isTablet } = useMediaQueries();
  // Set exactly while the phrase is open. PhraseLine relies on this to tell open from closed.
  const colors = isOpen ? getPhraseColors(theme, isVerified) : undefined;
  // Also passed to the replies, which then keep a distance from the warning above them.
  const hasSensitiveWarning = sensitive && props.localizedUnderstandPhrase !== undefined;
  const sourceVariant = getGenderedVariant(variants, gender);
  // Replies need showReplies and something to offer: at least one listed reply or support for a
  // spoken one. Testing the length keeps an empty list from drawing the block.
  return (
    <View
      {...props.viewProps}
      style={[
        styles.column,
        { backgroundColor: colors?.background },
        // Beside the column there is room that shows its corners.
        isOpen && isTablet && styles.card,
      ]}
    >
      <PhraseLine {...props} isDisabled={isDisabled} colors={colors} />
      {isOpen && colors ? (
        // A list draws another phrase in the same row later: nothing of this one is to stay.
        <View key={id}>
          <OpenedPhrase
            {...props}
            targetVariant={targetVariant}
            sourceVariant={sourceVariant}
            colors={colors}
          />
          {hasSensitiveWarning && props.localizedUnderstandPhrase ? (
            <SensitiveWarning
              localizedPhrase={props.localizedUnderstandPhrase}
              targetPhrase={props.targetUnderstandPhrase}
              onTranslationUsed={props.onTranslationUsed}
              specificColorTheme={specificColorTheme}
            />
          ) : null}
          {props.showReplies && (replies?.length || supportsLiveTranslateReply) ? (
            <Replies
              phrase={localizedPhrase}
              onReplyStopPlaying={props.onReplyStopPlaying}
              onTranslationUsed={props.onReplyTranslationUsed}
              hasSensitiveWarning={hasSensitiveWarning}
              showEvaluationInfo={props.showEvaluationInfo}
              isTutorial={props.isTutorial}
              specificColorTheme={specificColorTheme}
              useSecondaryColor={!isVerified}
            />
          ) : null}
        </View>
      ) : null}
    </View>
  );
}

/**
 * The hidden overflow clips the backgrounds of the inner blocks to the rounded corners.
 */
const styles = StyleSheet.create({
  column: { ...pageColumn },
  card: { borderRadius: 12, overflow: "hidden" },
});
