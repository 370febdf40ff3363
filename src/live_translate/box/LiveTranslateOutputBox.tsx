/*
 * Combines the state of one translation side into a box: title, text or hint, one voice control,
 * an optional warning and an action bar. A verified phrase takes precedence over machine
 * translation throughout: it replaces the text, ignores the accuracy score and missing language
 * support, and is played from a recording instead of generated speech. The flags derived at the
 * top drive both the colors and the choice of controls, so the two stay consistent. Autoplay and
 * the full-screen viewer get their player through the same lookup as each other, which prefers the
 * recording.
 */
import Info from "lucide-react-native/icons/info";
import { useEffect, useRef, useState } from "react";
import { Pressable, StyleSheet, View, type ViewStyle } from "react-native";
import { explainLowAccuracy } from "#/content/phrases/explanations";
import { TranslationButton } from "#/content/sounds/TranslationButton";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { showTranslation, type TranslationPlayer } from "#/design/overlays/shownTranslation";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { useOrganizationSettings } from "#/organization/useOrganizationSettings";
import { selectAutoplayTakeTurns } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppText } from "#/texts/appText";
import { selectLabelImages } from "#/texts/labelImagesSection";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { getLiveTranslateRoleColors } from "../look/roleColors";
import { TextPlayButton } from "../look/TextPlayButton";
import { isBelowAccuracyThreshold } from "../translation/accuracy";
import { BoxActions } from "./BoxActions";
import { BoxText, EMPHASIZED_SIZE, USUAL_SIZE } from "./BoxText";
import { useBoxHint } from "./boxTexts";
import { BoxTitle } from "./BoxTitle";
import type { LiveTranslateOutputBoxProps } from "./LiveTranslateOutputBoxProps";
import { MachineTranslationWarning } from "./MachineTranslationWarning";
import { logSoundPlayed, useAutoplay } from "./boxVoice";
import { MissingVoice } from "./MissingVoice";

/**
 * Used by the header style and subtracted again in getMaxTextHeight, so both follow a change of
 * this value.
 */
const TOP_PADDING = 16;
const LEAST_TEXT_HEIGHT = 50;

/** The box of one language: its name, the text or translation, and their actions. */
export function LiveTranslateOutputBox(props: LiveTranslateOutputBoxProps) {
  const { role, verifiedLabel, missingLTSupport = false, isSourceLanguage = false } = props;
  const { minimized = false, setMinimized, isInBottomSheet = false } = props;
  const { isLandscape } = useMediaQueries();
  const { lineHeight } = useScaledFontSize(EMPHASIZED_SIZE);
  // Aligns the play button with the first line of the text.
  const textLine = useScaledFontSize(props.emphasizeText ? EMPHASIZED_SIZE : USUAL_SIZE).lineHeight;
  const threshold = useOrganizationSettings().liveTranslateAccuracyThreshold;
  // The score counts for machine translations only. A withheld one loses its speech and its action
  // bar, and an info button takes the place of the play button.
  const isWithheld = !verifiedLabel && isBelowAccuracyThreshold(props.accuracyScore, threshold);
  const colors = getLiveTranslateRoleColors(role, missingLTSupport && !verifiedLabel, isWithheld);
  // Only a missing verified text falls back to the machine text, because ?? lets an empty string
  // through. Trimming makes a text of nothing but spaces count as empty in the checks below.
  const text = (verifiedLabel?.variants[0]?.text ?? props.text ?? "").trim();
  const recordingTheme = useColorTheme(role === LiveTranslateRole.Responder ? "playlist" : "area");
  // The key holds id and text, such as "5:Guten Tag", so the highlight also restarts when the same
  // phrase gets a different wording. Without a verified phrase the key is undefined and nothing is
  // highlighted.
  const isHighlighted = useFirstMoment(verifiedLabel && `${verifiedLabel.id}:${text}`);
  const isInFrame = !!verifiedLabel;
  // Both texts are read on each render, although they are needed only when a translation is
  // withheld: hooks can't be called inside the conditional parts of the JSX.
  const labels = {
    withheld: useAppText("liveTranslate_lowAccuracyTranslationWarning"),
    lowAccuracy: useAppText("liveTranslate_lowAccuracyTitle"),
  };
  const hint = useBoxHint(role, props.language, missingLTSupport);
  const isBackTranslationOn = useFeatureFlag({ appTextKey: "liveTranslateBackTranslation_title" });
  // The selector returns a boolean rather than the list, so the box renders again only when the
  // answer changes.
  const hasImages = useAppSelector(
    (state) => !!verifiedLabel && !!selectLabelImages(state)?.[verifiedLabel.id]?.length,
  );
  // A verified phrase needs no machine translation, so it is shown even in a language that has
  // none. Otherwise the box drops any text and centers the hint.
  const isLackingSupport = missingLTSupport && !verifiedLabel;
  // Covers generated speech only. A verified phrase is in this list because its recording is
  // played by the TranslationButton below.
  const isSilent = props.loading || isLackingSupport || isWithheld || verifiedLabel;
  const speech = isSilent
    ? undefined
    : props.getSpeech?.(() => {
        props.onTranslationPlayed?.();
        logSoundPlayed(props);
      });
  // Filled by the TranslationButton while it is mounted and reset to null when it goes away. That
  // is why getPlayer reads it at the time of the call: during the first render it is still empty,
  // but React attaches it before the autoplay effect runs.
  const recording = useRef<TranslationPlayer>(null);
  const getPlayer = () => recording.current ?? speech;
  useAutoplay(props, getPlayer);
  const isResult = !!props.isOutputScreen && !isSourceLanguage;
  // A result that is going to be heard is not announced as well, so that a screen reader and the
  // voice don't talk over each other. Without a recording or speech, the announcement stays on.
  const isSpoken = useAppSelector(selectAutoplayTakeTurns) && (!!verifiedLabel || !!speech);
  const openViewer = (activeTab: "image" | "translation") =>
    showTranslation(
      {
        activeTab,
        translationText: text,
        translationLanguage: props.languageCode,
        phraseId: verifiedLabel?.id,
      },
      getPlayer(),
    );

  // False for a collapsible title, even when a language handler is given, because BoxTitle prefers
  // collapsing. The header then gets its own padding, and getMaxTextHeight subtracts the upper
  // part of it.
  const hasTitleButton = !setMinimized && !!props.onLanguagePress;
  // A loading box or one with an accessory is not empty: a press on its background does nothing,
  // and its content may shrink.
  const isEmpty = text === "" && !props.loading && !props.emptyStateAccessory;
  const onEmptyPress = isEmpty ? props.onNewTranslation : undefined;
  const onEdit = text ? props.onEdit : undefined;
  // Two boxes of equal height would cut off the longer text, though the other one has room left.
  const isTight = props.hideActionBar && !isLandscape;

  // A minimized box renders just its title, while the hooks above keep running. In the open box at
  // most one control stands beside the text, and the order of the checks matters: none while
  // loading or without language support, then the info button for a withheld translation, the
  // recording, the generated speech, and last the missing-voice button, which requires a text on
  // the output screen.
  return (
    // For touch only: screen readers and keyboards use the controls inside.
    <Pressable
      accessible={false}
      focusable={false}
      tabIndex={-1}
      // Never disabled: that would disable the controls inside as well.
      onPress={onEmptyPress}
      testID={`live-translate-${role}`}
      style={[
        styles.box,
        !minimized && !isInBottomSheet && (isTight ? styles.grow : styles.fill),
        { backgroundColor: colors.backgroundColor },
        isInFrame ? getFrameCorners(role, isLandscape) : styles.round,
        getOuterMargins(role, isInFrame, isInBottomSheet, isLandscape),
      ]}
    >
      <View style={[styles.header, !hasTitleButton && styles.plainHeader]}>
        <BoxTitle
          languageName={props.languageName}
          nativeLanguageName={props.nativeLanguageName}
          color={colors.actionIconColor}
          onLanguagePress={props.onLanguagePress}
          minimized={minimized}
          setMinimized={setMinimized}
        />
      </View>
      {minimized ? null : (
        <>
          <View style={[styles.content, !isEmpty && styles.readable]}>
            <View style={styles.text}>
              <BoxText
                text={isLackingSupport ? "" : text}
                languageCode={props.languageCode}
                emphasizeText={props.emphasizeText}
                isHighlighted={isHighlighted}
                loading={props.loading}
                colors={colors}
                warning={isWithheld ? labels.withheld : undefined}
                placeholder={props.hidePlaceholderText && !isLackingSupport ? "" : hint.text}
                placeholderLanguage={hint.culture}
                emphasizePlaceholderText={props.emphasizePlaceholderText}
                centerPlaceholder={isLackingSupport}
                emptyStateAccessory={props.emptyStateAccessory}
                maxHeight={getMaxTextHeight(props, hasTitleButton, 3 * lineHeight)}
                isInBottomSheet={isInBottomSheet}
                accessibilityLabel={props.accessibilityLabel}
                isResult={isResult}
                isAnnounced={isResult && !isSpoken}
                onTextPress={onEdit}
                onEmptyPress={onEmptyPress}
              />
            </View>
            <View style={{ marginVertical: (textLine - MIN_PRESSABLE_SIZE) / 2 }}>
              {props.loading || isLackingSupport ? null : isWithheld ? (
                <PressableIcon
                  iconWidth={24}
                  pressAreaAlignment={PressAreaAlignment.Right}
                  accessibilityLabel={labels.lowAccuracy}
                  onPress={explainLowAccuracy}
                >
                  <Info width={24} height={24} color={colors.actionIconColor} />
                </PressableIcon>
              ) : verifiedLabel?.variants[0] ? (
                <TranslationButton
                  ref={recording}
                  labelId={verifiedLabel.id}
                  translationVariant={verifiedLabel.variants[0]}
                  targetLocale={props.languageCode}
                  colorTheme={recordingTheme}
                  iconSize={24}
                  onTranslationPlayed={props.onTranslationPlayed}
                  onPlayStop={() => logSoundPlayed(props)}
                  onPlaybackFinished={props.onVerifiedTranslationPlaybackFinished}
                />
              ) : speech ? (
                <TextPlayButton
                  player={speech}
                  colors={{
                    iconColor: colors.actionIconColor,
                    pressedIconColor: colors.pressedButtonColors.color,
                  }}
                />
              ) : text && isResult ? (
                <MissingVoice color={colors.actionIconColor} />
              ) : null}
            </View>
          </View>
          {props.onMachineTranslationWarningPress ? (
            <MachineTranslationWarning
              role={role}
              color={colors.actionIconColor}
              onPress={props.onMachineTranslationWarningPress}
            />
          ) : null}
          {props.hideActionBar || isWithheld ? null : (
            <BoxActions
              colors={colors}
              missingLTSupport={missingLTSupport}
              onImage={hasImages && !isSourceLanguage ? () => openViewer("image") : undefined}
              onBackTranslation={
                text && !isInFrame && isBackTranslationOn ? props.onBackTranslation : undefined
              }
              onEdit={onEdit}
              onFullscreen={text && isResult ? () => openViewer("translation") : undefined}
              onNewTranslation={props.onNewTranslation}
            />
          )}
        </>
      )}
    </Pressable>
  );
}

const HIGHLIGHT_MS = 1000;

/** True for a second after the key changes, to highlight a new verified phrase. */
function useFirstMoment(key: string | undefined): boolean {
  // Holds the key whose second is over. With "5:Guten Tag" arriving, known is still undefined, so
  // the result is true at once, without waiting for an effect. After 1000 ms the key is stored and
  // the result turns false.
  const [known, setKnown] = useState<string>();
  useEffect(() => {
    const timer = setTimeout(() => setKnown(key), HIGHLIGHT_MS);
    // A key that changes within the second cancels the old timer, so the new phrase gets its full
    // second.
    return () => clearTimeout(timer);
  }, [key]);
  return key !== undefined && key !== known;
}

function getOuterMargins(
  role: LiveTranslateRole,
  isInFrame: boolean,
  isInSheet: boolean,
  isLandscape: boolean,
): ViewStyle | undefined {
  // A framed box has no margins of its own. In landscape the others get a margin on one side only,
  // left for the driver and right for the other role. In portrait and in a sheet they get both.
  if (isInFrame) return undefined;
  if (!isLandscape || isInSheet) return styles.bothMargins;
  return role === LiveTranslateRole.Driver ? styles.startMargin : styles.endMargin;
}

/** Rounds only the corners that lie in the frame's rounded corners. */
function getFrameCorners(role: LiveTranslateRole, isLandscape: boolean): ViewStyle {
  // In landscape the driver's box rounds its bottom start corner and the other box its bottom end
  // corner. In portrait the driver's box rounds neither and the other box both.
  const isDriver = role === LiveTranslateRole.Driver;
  return {
    borderBottomStartRadius: isDriver === isLandscape ? 7 : 0,
    borderBottomEndRadius: isDriver ? 0 : 7,
  };
}

function getMaxTextHeight(
  { availableHeight, numberOfBoxes, hideActionBar }: LiveTranslateOutputBoxProps,
  hasTitleButton: boolean,
  leastHeight: number,
): number | undefined {
  // Without a known height the text is not limited.
  if (availableHeight === undefined) return undefined;
  const around = (hideActionBar ? 0 : MIN_PRESSABLE_SIZE) + MIN_PRESSABLE_SIZE;
  const padding = hasTitleButton ? 0 : TOP_PADDING;
  // A missing or zero numberOfBoxes counts as 2, which also avoids a division by zero. If
  // MIN_PRESSABLE_SIZE were 44, a height of 600 for two boxes with action bar and plain title
  // would leave 300 - 88 - 16 = 196. The result never falls below leastHeight, three lines of
  // emphasized text, even if that exceeds the box's share.
  return Math.max(leastHeight, availableHeight / (numberOfBoxes || 2) - around - padding);
}

const { gutter } = designSystemSizes.layout;
const styles = StyleSheet.create({
  box: { cursor: "auto", overflow: "hidden" },
  fill: { flex: 1 },
  grow: { flexGrow: 1 },
  round: { borderRadius: 8 },
  bothMargins: { marginHorizontal: gutter },
  startMargin: { marginLeft: gutter },
  endMargin: { marginRight: gutter },
  header: {
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
    paddingHorizontal: 16,
  },
  plainHeader: { paddingTop: TOP_PADDING, paddingBottom: 8 },
  content: {
    flexDirection: "row",
    alignItems: "flex-start",
    gap: 12,
    paddingHorizontal: 16,
    paddingBottom: 4,
    flexGrow: 1,
  },
  readable: { flexShrink: 1, minHeight: LEAST_TEXT_HEIGHT, paddingBottom: 12 },
  text: { flex: 1, alignSelf: "stretch" },
});
