/*
 * Lists the dialects of one language in a bottom sheet and acts on the one that is pressed. The
 * outer component reads the request from the store and mounts the sheet only when the request is
 * complete; the inner one holds the highlighted choice. A press then takes one of three paths:
 * report the dialect straight away, hand over to the gender picker, or change the language and
 * report when that is done. On each path the opener's callback receives the culture code of the
 * dialect along with the success flag.
 */
import { useSheetCallbacks } from "#/state/sheetCallbacks";
import { useCallback, useMemo, useRef, useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import {
  selectActiveSourceLiveTranslateDialect,
  selectActiveTargetLiveTranslateDialect,
  selectUserLanguage,
} from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { LanguageToChange } from "#/state/sheets";
import {
  closeLanguageDialectPickerBottomSheet,
  openGenderPickerBottomSheet,
  selectLanguageDialectPickerBottomSheet,
} from "#/state/uiSection";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { BottomSheet } from "#/design/sheets/BottomSheet";
import { BottomSheetScrollView } from "#/design/sheets/BottomSheetScrollView";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import type { Language, LanguageDialect } from "#/services/records";
import { changeTargetLanguage, changeUserLanguage } from "#/texts/localeSwitches";
import { sortDialects } from "./dialects";
import { LanguageNames } from "./LanguageNames";

/** The global sheet that picks one of a language's dialects. */
export function LanguageDialectPickerBottomSheetHoc() {
  const { visible, language, languageToChange } = useAppSelector(
    selectLanguageDialectPickerBottomSheet,
  );
  const { onLanguageChanged, onCancel } = useSheetCallbacks("languageDialectPickerBottomSheet");
  // Narrows the optional values, so the inner component can take them all as required. Because
  // nothing is mounted while the sheet is hidden, its local state starts afresh at the next
  // opening.
  if (!visible || !language || !languageToChange || !onLanguageChanged || !onCancel) return null;
  return (
    <LanguageDialectPickerBottomSheet
      {...{ language, languageToChange, onLanguageChanged, onCancel }}
    />
  );
}

interface LanguageDialectPickerBottomSheetProps {
  language: Language;
  languageToChange: LanguageToChange;
  onLanguageChanged: (success: boolean, dialect?: string) => void;
  onCancel: () => void;
}

function LanguageDialectPickerBottomSheet({
  language,
  languageToChange,
  onLanguageChanged,
  onCancel,
}: LanguageDialectPickerBottomSheetProps) {
  const dispatch = useAppDispatch();
  const sheet = useRef<SheetHandle>(null);
  const userLanguage = useAppSelector(selectUserLanguage);
  // Only a target change reads the target dialect. Both User and LiveTranslateUser fall through to
  // the source dialect.
  const stored = useAppSelector(
    languageToChange === LanguageToChange.Target
      ? selectActiveTargetLiveTranslateDialect
      : selectActiveSourceLiveTranslateDialect,
  );
  // The stored dialect is just the starting value. Local state lets the highlight move at the
  // press, before a language change has finished, and later changes in the store don't move it.
  const [chosen, setChosen] = useState(stored);
  // Sorted again only when another language object arrives, not at each press that moves the
  // highlight.
  const dialects = useMemo(() => sortDialects(language.dialects), [language]);

  // One handler for every way to close, which the sheet then runs once.
  const handleClosed = useCallback(() => {
    // The store is cleared before the opener hears of it, so a callback that opens another sheet
    // isn't undone by this close.
    dispatch(closeLanguageDialectPickerBottomSheet());
    onCancel();
  }, [dispatch, onCancel]);

  // The highlight moves first on each path. What follows depends on what is being changed and on
  // whether a gender has to be asked for.
  const pick = ({ cultureCode, isDefault }: LanguageDialect) => {
    setChosen(cultureCode);
    const { languageCode, hasGender } = language;
    // Shared by the direct path and the language change. It closes the sheet whether or not the
    // change succeeded, and passes the result on with the dialect.
    const complete = (success: boolean) => {
      sheet.current?.close();
      onLanguageChanged(success, cultureCode);
    };
    // For live translation no language change is started here: the opener gets the culture code at
    // once and success is always true.
    if (languageToChange === LanguageToChange.LiveTranslateUser) {
      complete(true);
    } else if (hasGender || (userLanguage?.hasGender && isDefault)) {
      // A gender is asked for if this language has one, or if the user's language has one and the
      // default dialect was picked. So with a gendered user language and a genderless new one, the
      // default dialect leads to the gender picker and another dialect goes straight to the
      // change. This sheet is closed through the store, not through handleClosed, because the
      // request is still open: onCancel is handed on instead of being called.
      dispatch(closeLanguageDialectPickerBottomSheet());
      dispatch(
        openGenderPickerBottomSheet({
          languageToChange,
          newLanguageCode: languageCode,
          // The gender picker reports success alone, so the dialect is added here before the
          // opener is called.
          onLanguageChanged: (success) => onLanguageChanged(success, cultureCode),
          onCancel,
        }),
      );
    } else {
      // LiveTranslateUser was dealt with above, so what isn't User here is a target change.
      const change =
        languageToChange === LanguageToChange.User ? changeUserLanguage : changeTargetLanguage;
      void change(languageCode, complete);
    }
  };

  return (
    <BottomSheet
      bottomSheetRef={sheet}
      contentIsScrollable
      onClose={handleClosed}
      onCancel={handleClosed}
    >
      <BottomSheetOrModalTitleRow
        title={language.name}
        onCancelPress={() => sheet.current?.close()}
      />
      <BottomSheetScrollView testID="language-dialect-picker">
        <View role="menu" aria-label={language.name}>
          {dialects.map((dialect) => {
            // Compared by culture code, which is also the React key, so the codes have to be
            // unique within a language. If the stored dialect belongs to another language, no row
            // is highlighted.
            const isChosen = dialect.cultureCode === chosen;
            const color = isChosen ? theme.primary : atomColors.N80Jet;
            return (
              <Pressable
                key={dialect.cultureCode}
                role="menuitem"
                aria-label={dialect.name || dialect.cultureCode}
                aria-selected={isChosen}
                {...(isChosen ? { "aria-current": true } : null)}
                testID={`language-dialect-${dialect.cultureCode}`}
                onPress={() => pick(dialect)}
                style={({ pressed }) => [
                  styles.dialect,
                  isChosen && styles.chosen,
                  pressed && styles.pressed,
                ]}
              >
                <LanguageNames
                  first={dialect.name || dialect.cultureCode}
                  second={dialect.nativeName}
                  secondLanguage={dialect.cultureCode}
                  firstSize={1.1}
                  color={color}
                  secondColor={color}
                />
              </Pressable>
            );
          })}
        </View>
        <View style={styles.end} />
      </BottomSheetScrollView>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  dialect: {
    minHeight: MIN_PRESSABLE_SIZE + 16,
    justifyContent: "center",
    paddingVertical: 8,
    paddingHorizontal: designSystemSizes.layout.insetGutter,
  },
  chosen: { backgroundColor: atomColors.T10MintCream },
  pressed: { backgroundColor: theme.transparentColors.blackTransparent },
  end: { height: 24 },
});
