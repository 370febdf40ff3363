/*
 * Draws one language in a picker list, with its names on the left and either a custom status or
 * the download and capability buttons on the right. Pressing the names hands the language to the
 * caller; the row itself changes nothing. The capability button opens the information sheet
 * through the store instead, and is there only for users allowed to use live translation. A gender
 * mark joins the names when the row was already selected as it appeared, which takes a little
 * state that survives list recycling.
 */
import Mars from "lucide-react-native/icons/mars";
import Award from "lucide-react-native/icons/award";
import Venus from "lucide-react-native/icons/venus";
import { memo, type ReactNode, useState } from "react";
import { Keyboard, Pressable, StyleSheet, View } from "react-native";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { openLanguageInformationBottomSheet } from "#/state/uiSection";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { insideRing } from "#/design/buttons/insideRing";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { selectIsAllowedToUseLiveTranslate } from "#/live_translate/liveTranslateSection";
import { isWebBuild } from "#/platform/target";
import type { Language } from "#/services/records";
import { useAppText } from "#/texts/appText";
import { TargetGender } from "#/texts/TargetGender";
import { LanguageCapabilities } from "./LanguageCapabilities";
import { LanguageNames } from "./LanguageNames";
import { OfflineDownloadButton } from "./OfflineDownloadButton";

interface LanguageRowProps {
  language: Language;
  isSelected: boolean;
  onPress: (language: Language) => void;
  targetGender?: TargetGender;
  type: "appLanguage" | "targetLanguage";
  highlightReason?: "new";
  hideDownload?: boolean;
  /** Stands in place of the download button and the capability icons. */
  status?: ReactNode;
}

/**
 * memo compares props by identity, so a caller that passes a new onPress or a new status element
 * on each render makes the row draw again.
 */
export const LanguageRow = memo(function LanguageRow(props: LanguageRowProps) {
  const {
    language,
    isSelected,
    onPress,
    targetGender,
    type,
    highlightReason,
    hideDownload,
    status,
  } = props;
  const { isTablet } = useMediaQueries();
  const iconSize = isTablet ? 22 : 16;
  const color = isSelected ? theme.primary : atomColors.N80Jet;
  // Keyed by the id, so the answer belongs to the language now in the row and not to one it showed
  // before.
  const wasSelected = useWasSelectedWhenShown(language.id, isSelected);
  const isFemale = targetGender === TargetGender.Feminine;
  const GenderMark = isFemale ? Venus : Mars;
  const genderName = useAppText(isFemale ? "female" : "male");
  // The mark needs a known gender, a language that has one, and a row that is selected now and was
  // so when it appeared. A language picked just now is therefore shown without the mark, as the
  // gender at hand may still be that of the previous choice.
  const hasGender = targetGender && isSelected && wasSelected && language.hasGender;
  const { name, nativeName, languageCode } = language;
  // App languages lead with their native name, so people find their own language even when they
  // can't read the current one. Target languages lead with the translated name. The language code
  // goes with the native name in both cases, since that name is the one in a foreign script.
  const names =
    type === "targetLanguage"
      ? { first: name, second: nativeName, secondLanguage: languageCode }
      : { first: nativeName, firstLanguage: languageCode, second: name };

  return (
    <View role="listitem" style={[styles.row, isSelected && styles.selected]}>
      <Pressable
        {...insideRing}
        role="button"
        aria-label={hasGender ? `${language.name}, ${genderName}` : language.name}
        aria-selected={isSelected}
        {...(isSelected ? { "aria-current": true } : null)}
        testID={`language-option-${language.languageCode}`}
        onPress={() => onPress(language)}
        style={({ pressed }) => [styles.nameArea, pressed && styles.pressed]}
      >
        {highlightReason === "new" ? (
          <Award width={iconSize} height={iconSize} color={atomColors.Y80LMRYellowDark} />
        ) : null}
        {hasGender ? <GenderMark width={iconSize} height={iconSize} color={color} /> : null}
        {name || nativeName ? <LanguageNames {...names} color={color} secondColor={color} /> : null}
      </Pressable>
      {status ? (
        // Screen readers read it by itself. A press on it presses the row.
        <Pressable accessible={false} focusable={false} onPress={() => onPress(language)}>
          {status}
        </Pressable>
      ) : (
        <View style={styles.actions}>
          {!hideDownload && language.capabilities.verifiedPhrases && !isWebBuild ? (
            <OfflineDownloadButton language={language} isSelected={isSelected} size={iconSize} />
          ) : null}
          <CapabilitiesButton language={language} isSelected={isSelected} iconSize={iconSize} />
        </View>
      )}
    </View>
  );
});

/** The gender belongs to the language that was chosen when the row appeared. List rows are used again for other languages. */
function useWasSelectedWhenShown(id: number, isSelected: boolean): boolean {
  // Holds the selection as it was when this id first appeared in the row. If row 5 appears
  // unselected and is then pressed, the result stays false. If the list then gives the row to
  // language 8, which is selected, the ids differ and the result becomes true.
  const [shown, setShown] = useState({ id, isSelected });
  if (shown.id === id) return shown.isSelected;
  // State is set during rendering, which React allows for a component's own state: it renders
  // again at once, before children are drawn. The id check above ends the loop, because the stored
  // id matches on the next pass.
  setShown({ id, isSelected });
  return isSelected;
}

function CapabilitiesButton(props: { language: Language; isSelected: boolean; iconSize: number }) {
  const dispatch = useAppDispatch();
  const isShown = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const offered = useOfferedCapabilities(props.language);
  // This return has to stay below the hooks, or their number would change when the permission
  // does.
  if (!isShown) return null;
  const open = () => {
    // The list can be searched, so the keyboard may be up; it would otherwise cover the sheet that
    // opens next.
    Keyboard.dismiss();
    dispatch(openLanguageInformationBottomSheet(props.language));
  };
  return (
    <Pressable
      {...insideRing}
      role="button"
      aria-label={`${props.language.name}: ${offered}`}
      testID={`language-information-${props.language.languageCode}`}
      onPress={open}
      style={({ pressed }) => [styles.capabilities, pressed && styles.pressed]}
    >
      <LanguageCapabilities {...props} />
    </Pressable>
  );
}

/** What the icons show, in words. */
function useOfferedCapabilities({ capabilities }: Language): string {
  const speechInput = useAppText("speechToText");
  const speechOutput = useAppText("textToSpeech");
  const verifiedPhrases = useAppText("verifiedPhrases");
  // Unsupported capabilities turn into false and are filtered out before joining. With
  // transcription and verified phrases but no machine voice all three names are listed; with
  // transcription alone there is just the first, without a comma.
  return [
    capabilities.transcription && speechInput,
    (capabilities.machineVoice || capabilities.verifiedPhrases) && speechOutput,
    capabilities.verifiedPhrases && verifiedPhrases,
  ]
    .filter(Boolean)
    .join(", ");
}

/**
 * The outer edges of the row use this gutter as padding inside the pressable areas, so the pressed
 * background and the touch area reach the edge of the screen.
 */
const { gutter } = designSystemSizes.layout;

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "stretch", backgroundColor: atomColors.N10White },
  selected: { backgroundColor: atomColors.T10MintCream },
  pressed: { backgroundColor: theme.transparentColors.blackTransparent },
  nameArea: {
    flex: 1,
    flexDirection: "row",
    alignItems: "center",
    gap: 10,
    minHeight: MIN_PRESSABLE_SIZE,
    paddingVertical: 8,
    paddingLeft: gutter,
    paddingRight: 8,
  },
  actions: { flexDirection: "row", alignItems: "stretch" },
  capabilities: {
    minHeight: MIN_PRESSABLE_SIZE,
    justifyContent: "center",
    paddingLeft: 8,
    paddingRight: gutter,
  },
});
