/*
 * Shows the screen that records a speech sample and offers the languages detected in it. The
 * microphone button calls the detector, and the phase that the detector reports decides what the
 * button shows. Results take the place of the picture, while the controls stay below them for a
 * further sample. Choosing a language logs it, notes whether the language list beneath should
 * close too, and leaves the screen.
 */
import { useNavigation } from "@react-navigation/native";
import { useCallback } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { setCloseTargetLanguageOnDetectLanguageSelection } from "#/state/uiSection";
import { Page } from "#/design/page/Page";
import { SpeakPicture } from "#/design/pictures/SpeakPicture";
import { AppTextSecondary, SubScreenHeaderText } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { useChoosePatientLanguage } from "#/languages/useChoosePatientLanguage";
import { getActiveRoute } from "#/routes/activeRoute";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import { selectIsAllowedToUseLiveTranslate } from "../liveTranslateSection";
import { getLiveTranslateRoleColors } from "../look/roleColors";
import { MicrophoneButton } from "../microphone/MicrophoneButton";
import { BetaPill } from "../modes/BetaPill";
import { DetectedLanguages } from "./DetectedLanguages";
import { SampleProgress } from "./SampleProgress";
import { useLanguageDetector } from "./useLanguageDetector";

const colors = getLiveTranslateRoleColors(LiveTranslateRole.Driver);

/**
 * Detects which language a patient speaks, and makes it the patient's language. Without the right to live translation
 * only languages with verified phrases are offered; the microphone is grey then, but works.
 */
export function DetectLanguage() {
  // The controls lie outside `Page` and add the inset to their own padding: an inset of 34 gives
  // 34 + 24 = 58.
  const { bottom } = useSafeAreaInsets();
  // A low screen drops the picture but keeps its growing container, so the body still fills the
  // space.
  const { isLowScreen } = useMediaQueries();
  const { detector, phase, detected, amplitude } = useLanguageDetector();
  const choose = useChooseDetectedLanguage();
  const mayUseLiveTranslate = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const isRecording = phase === "recording";
  // Neither of these phases counts as recording, so the stop button shows up only once the phase
  // is `recording`.
  const isLoading = phase === "loading" || phase === "starting";
  // An empty array is truthy as well. A detection that found nothing therefore gets the texts for
  // results, and the list below says that there are none.
  const title = useAppText(detected ? "detectLanguage_resultsTitle" : "detectLanguage_title");
  const description = useAppText(
    detected ? "detectLanguage_resultsDescription" : "detectLanguage_description",
  );

  return (
    <View style={styles.screen}>
      <Page>
        <View style={styles.heading}>
          <SubScreenHeaderText big style={styles.title}>
            {title}
          </SubScreenHeaderText>
          <BetaPill />
        </View>
        <AppTextSecondary>{description}</AppTextSecondary>
        <View style={styles.body}>
          {detected ? (
            <DetectedLanguages detected={detected} onChoose={choose} />
          ) : (
            <View style={styles.picture}>{isLowScreen ? null : <SpeakPicture />}</View>
          )}
        </View>
      </Page>
      <View style={[styles.controls, { paddingBottom: bottom + 24 }]}>
        <SampleProgress isRecording={isRecording} />
        <MicrophoneButton
          isRecording={isRecording}
          isLoading={isLoading}
          showStopButton={isRecording}
          canStop={isRecording}
          canRecord={!isLoading && mayUseLiveTranslate}
          buttonStyle={styles.button}
          backgroundColor={colors.backgroundColor}
          iconColor={colors.actionIconColor}
          pressedButtonColors={colors.pressedButtonColors}
          amplitudeBoxRef={amplitude}
          recordLabel="detectLanguage_recordButton"
          onStartRecording={() => void detector.start()}
          onStopRecording={() => void detector.stop()}
        />
      </View>
    </View>
  );
}

/**
 * Passes the steps that follow a choice to `useChoosePatientLanguage` as a callback and returns
 * the function that the rows call. The callback is memoized, so it changes only with `dispatch` or
 * `navigation`.
 */
function useChooseDetectedLanguage() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const { choose } = useChoosePatientLanguage(
    useCallback(
      ({ languageCode }) => {
        // Logged before the focus check, so the choice is counted even if the user has already
        // gone to another screen.
        void amplitudeLogger.log(AmplitudeLogTypes.DETECTED_LANGUAGE_PICKED, { languageCode });
        // Leaving once more after the user has moved on could close the wrong screen.
        if (!navigation.isFocused()) return;
        // If the language list opened this screen, it closes as well.
        dispatch(setCloseTargetLanguageOnDetectLanguageSelection(isOpenedFromList(navigation)));
        // The flag is set first, so that it is already in the store when the list beneath comes
        // back into view. A false is stored as well, which clears a true left by an earlier visit.
        leaveScreen(navigation);
      },
      [dispatch, navigation],
    ),
  );
  return choose;
}

/**
 * Looks one place below this screen in its navigator: with the index at 2, it examines the route
 * at 1. Both selector names count, because the patient's language can be picked inside the
 * live-translate tab or outside of it.
 */
function isOpenedFromList(navigation: AppNavigation): boolean {
  const state = navigation.getState();
  const below = getActiveRoute({ ...state, index: state.index - 1 }).name;
  return (
    below === Routes.TargetLanguageSelector || below === Routes.LiveTranslateTargetLanguageSelector
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: atomColors.N10White },
  heading: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    gap: 12,
    marginBottom: 12,
  },
  title: { flexShrink: 1 },
  body: { flexGrow: 1, marginTop: 16 },
  picture: { flexGrow: 1, alignItems: "center", justifyContent: "center" },
  controls: { alignItems: "center", gap: 32, paddingTop: 8 },
  button: { width: 70, height: 70 },
});
