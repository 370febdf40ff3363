/*
 * Shows a sheet with two cards, one for each gender, and carries out a language change once a card
 * is pressed. What to change and the new language code come from the store, while the callbacks of
 * whoever opened the sheet come from useSheetCallbacks. A press stores the gender, starts the
 * change for the user or the target language, and closes the sheet when that change reports back.
 * Closing clears the sheet's state in the store and runs the opener's cancel callback if there is
 * one.
 */
import { useSheetCallbacks } from "#/state/sheetCallbacks";
import Mars from "lucide-react-native/icons/mars";
import Venus from "lucide-react-native/icons/venus";
import { useCallback, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { selectUserLocale, setTargetGender } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { LanguageToChange } from "#/state/sheets";
import { closeGenderPickerBottomSheet, selectGenderPickerBottomSheet } from "#/state/uiSection";
import { SmallCard } from "#/design/cards/SmallCard";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { MaybeBottomSheetMaybeModal } from "#/design/sheets/MaybeBottomSheetMaybeModal";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";
import { selectLanguages } from "#/texts/languagesSection";
import { changeTargetLanguage, changeUserLanguage } from "#/texts/localeSwitches";
import { TargetGender } from "#/texts/TargetGender";

/** The global sheet that asks for the patient's gender before a language is changed. */
export function GenderPicker() {
  const dispatch = useAppDispatch();
  const sheet = useRef<SheetHandle>(null);
  const { languageToChange, newLanguageCode } = useAppSelector(selectGenderPickerBottomSheet);
  const { onLanguageChanged, onCancel } = useSheetCallbacks("genderPickerBottomSheet");
  // Names are looked up in the list for the user's own locale, so the title reads in the user's
  // language. A missing locale, list or code gives an empty title instead of an error.
  const languageName = useAppSelector(
    (state) =>
      selectLanguages(state)[selectUserLocale(state) ?? ""]?.find(
        ({ languageCode }) => languageCode === newLanguageCode,
      )?.name ?? "",
  );
  const isUserLanguage = languageToChange === LanguageToChange.User;
  const prompt = useAppText(isUserLanguage ? "selectPatientGender" : "selectTargetGenderTitle");
  const male = useAppText("male");
  const female = useAppText("female");
  const [chosen, setChosen] = useState<TargetGender>();
  const { width } = useMediaQueries();
  // Two cards share the row: the gutters on both sides and the gap between the cards come off
  // first. A width of 390 with a gutter of 16 and a spacing of 12 would give (390 - 32 - 12) / 2 =
  // 173 for each card.
  const cardSize = (width - 2 * insetGutter - spacing) / 2;

  const handleClosed = useCallback(() => {
    dispatch(closeGenderPickerBottomSheet());
    onCancel?.();
  }, [dispatch, onCancel]);

  const pick = (gender: TargetGender) => {
    // Without a code there is nothing to change to, so a press does nothing, not even store the
    // gender.
    if (!newLanguageCode) return;
    setChosen(gender);
    // The gender goes into the store before the change starts, so code run by the change already
    // finds the new value there.
    dispatch(setTargetGender(gender));
    const change = isUserLanguage ? changeUserLanguage : changeTargetLanguage;
    // The promise isn't awaited; the outcome arrives through the callback. The sheet closes on
    // failure as well as on success, and the opener is told which of the two it was.
    void change(newLanguageCode, (success) => {
      sheet.current?.close();
      onLanguageChanged?.(success);
    });
  };

  return (
    <MaybeBottomSheetMaybeModal
      bottomSheetOrModalRef={sheet}
      snapPoints={[]}
      onClose={handleClosed}
      onBottomSheetCancel={handleClosed}
    >
      <BottomSheetOrModalTitleRow
        title={languageName}
        onCancelPress={() => sheet.current?.close()}
      />
      <AppTextSecondary fontSizeMultiplier={1.3} maxFontSizeMultiplier={2} style={styles.prompt}>
        {prompt}
      </AppTextSecondary>
      <View style={styles.cards}>
        <SmallCard
          title={male}
          icon={Mars}
          maxSize={cardSize}
          selected={chosen === TargetGender.Masculine}
          onPress={() => pick(TargetGender.Masculine)}
          testID="language-gender-male"
        />
        <SmallCard
          title={female}
          icon={Venus}
          maxSize={cardSize}
          selected={chosen === TargetGender.Feminine}
          onPress={() => pick(TargetGender.Feminine)}
          testID="language-gender-female"
        />
      </View>
    </MaybeBottomSheetMaybeModal>
  );
}

const { insetGutter, spacing } = designSystemSizes.layout;

const styles = StyleSheet.create({
  prompt: { textAlign: "center", paddingHorizontal: insetGutter, marginBottom: 24 },
  cards: {
    flexDirection: "row",
    justifyContent: "center",
    gap: spacing,
    paddingHorizontal: insetGutter,
    paddingBottom: 32,
  },
});
