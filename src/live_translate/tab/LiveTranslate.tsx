/*
 * Lays out the tab for both ways of talking: two boxes with record buttons for taking turns, or
 * the hands-free entry with its start controls. One mode object decides between them and also
 * feeds the mode switch, so page and switch can't disagree. Screen size and text scale then decide
 * how tight the layout is and what stands side by side.
 */
import { useNavigation } from "@react-navigation/native";
import { ScrollView, StyleSheet, View } from "react-native";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { designSystemSizes } from "#/design/tokens/sizes";
import { showDialog } from "#/platform/dialog";
import type { AppNavigation } from "#/routes/params";
import type { Language } from "#/services/records";
import { SessionLogStatusBanner } from "#/session_log/SessionLogStatusBanner";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppText } from "#/texts/appText";
import { textNow } from "#/texts/eventTexts";
import { LiveTranslateOutputBox } from "../box/LiveTranslateOutputBox";
import { RecordAndLanguageButtons } from "../buttons/RecordAndLanguageButtons";
import { type Side, useSides } from "../buttons/useSides";
import { openLanguagePicker } from "../cycles/languagePickers";
import { liveTranslateStyles } from "../look/liveTranslateStyles";
import { openTurn } from "../turns/openTurn";
import { HandsFreeEntry } from "#/hands_free/start/HandsFreeEntry";
import { HandsFreeStart } from "#/hands_free/start/HandsFreeStart";
import { useLiveTranslateMode } from "./useLiveTranslateMode";
import { useModeSwitch } from "./useModeSwitch";

interface LiveTranslateProps {
  driverLanguage: Language;
  /**
   * Without it the responder's box shows its label instead of a language name, and a press there
   * opens the language picker.
   */
  responderLanguage?: Language;
}

/**
 * Whether boxes below each other have room for action bars beside the warning about machine translation. Without the
 * bar, a press on the box still opens the input.
 */
const hasRoomForActions = (height: number, textScale: number) => height >= 650 + 170 * textScale;

/** The live-translate tab. A press on a box starts a typed turn, one on a microphone a spoken turn. */
export function LiveTranslate({ driverLanguage, responderLanguage }: LiveTranslateProps) {
  const navigation = useNavigation<AppNavigation>();
  const { isLandscape, isLowScreen, height } = useMediaQueries();
  const { textScaleMultiplier } = useScaledFontSize();
  // In portrait the limit grows with the text: at scale 1 it is 820, so a height of 800 is tight,
  // and at 1.5 it is 905. In landscape the boxes stand side by side and only a low screen counts.
  const isTight = isLandscape ? isLowScreen : !hasRoomForActions(height, textScaleMultiplier);
  // A smaller gap saves height only between boxes below each other. In landscape it lies between
  // the boxes horizontally, so the usual one stays.
  const gap = isTight && !isLandscape ? 6 : liveTranslateStyles.gapBetweenBoxes;
  const { driver, responder } = useSides();
  // The chosen mode is state inside this hook. Pass the result on, as to useModeSwitch, since a
  // second call would keep a choice of its own.
  const mode = useLiveTranslateMode(driverLanguage, responderLanguage);
  const modeSwitch = useModeSwitch(mode);
  // Looked up by role in renderBox. They name the box for screen readers and replace a language
  // name that is empty.
  const labels = {
    driver: useAppText("liveTranslateSourceLanguageInput"),
    responder: useAppText("liveTranslateTargetLanguageInput"),
  };

  const renderBox = ({ role, language, name, nativeName }: Side) => {
    // False also while no language is chosen. The box then opens the picker instead of a typed
    // turn that couldn't be translated, but reports missing support only when there is a language
    // that lacks it.
    const canTranslate = language?.capabilities.machineTranslation === true;
    const pickLanguage = () => openLanguagePicker(navigation, role);
    const type = () => openTurn(navigation, { speaker: role }, { inputMode: "text" });
    return (
      <LiveTranslateOutputBox
        key={role}
        role={role}
        language={language}
        isSourceLanguage={role === LiveTranslateRole.Driver}
        languageName={name || labels[role]}
        nativeLanguageName={role === LiveTranslateRole.Responder ? nativeName : undefined}
        accessibilityLabel={labels[role]}
        missingLTSupport={!!language && !canTranslate}
        emphasizePlaceholderText
        onMachineTranslationWarningPress={explainMachineTranslation}
        hideActionBar={isTight}
        onNewTranslation={canTranslate ? type : pickLanguage}
        onLanguagePress={pickLanguage}
      />
    );
  };

  // On a low screen the hands-free controls take a column of 35% of the width beside the page. The
  // record buttons stay below the page, whatever the screen.
  const isBeside = isLowScreen && mode.selected === "handsFree";

  // The controls stand outside the scroll view, so they stay in reach while the page scrolls.
  return (
    <>
      <View style={styles.banner}>
        <SessionLogStatusBanner />
      </View>
      <View style={[styles.screen, isBeside && styles.sideBySide]}>
        <ScrollView contentContainerStyle={[styles.page, { gap }, isBeside && styles.centered]}>
          {modeSwitch ? <View style={styles.modes}>{modeSwitch}</View> : null}
          {mode.selected === "handsFree" ? (
            <HandsFreeEntry recognizerMode={mode.recognizerMode} />
          ) : (
            <View style={[styles.boxes, { gap }, isLandscape && styles.sideBySide]}>
              {renderBox(driver)}
              {renderBox(responder)}
            </View>
          )}
        </ScrollView>
        {mode.selected === "handsFree" ? (
          <View style={isBeside && styles.beside}>
            <HandsFreeStart recognizerMode={mode.recognizerMode} />
          </View>
        ) : (
          <View style={[styles.buttons, { paddingTop: gap }]}>
            <RecordAndLanguageButtons />
          </View>
        )}
      </View>
    </>
  );
}

/**
 * Runs on a press, outside rendering, where a hook such as useAppText can't be called.
 */
const explainMachineTranslation = () =>
  showDialog({
    title: textNow("liveTranslate_machineTranslationWarningPopupTitle"),
    message: textNow("liveTranslate_machineTranslationWarningPopupBody"),
    buttons: [{ text: textNow("liveTranslate_machineTranslationWarningPopupButton") }],
  });

const styles = StyleSheet.create({
  banner: { paddingHorizontal: designSystemSizes.layout.gutter },
  screen: { flex: 1 },
  beside: { width: "35%", justifyContent: "center" },
  page: { flexGrow: 1 },
  centered: { justifyContent: "center" },
  buttons: { paddingBottom: liveTranslateStyles.paddingBottom },
  modes: { alignItems: "center", paddingHorizontal: designSystemSizes.layout.gutter },
  boxes: { flexGrow: 1 },
  sideBySide: { flexDirection: "row" },
});
