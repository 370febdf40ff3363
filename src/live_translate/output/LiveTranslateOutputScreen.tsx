/*
 * Shows one turn as two boxes, one per side, and the turn's speaker decides which box holds the
 * entered text and which the translation. The turn is read from the store by the route's
 * `cycleId`, its result comes from `useTurnTranslation`, and edits, new texts and the back button
 * leave through `openNext`, which keeps the same question. Automatic playback hangs on a key made
 * from the result: the target box gets it only while autoplay is on, the screen is armed and the
 * turn is unheard. Marking the turn as heard in the store therefore withdraws the key.
 */
import { type RouteProp, useNavigation, useRoute } from "@react-navigation/native";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useBackPress } from "#/design/overlays/useBackPress";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { designSystemSizes } from "#/design/tokens/sizes";
import { isWebBuild } from "#/platform/target";
import { voice } from "#/platform/voice/voice";
import type { AppNavigation, LiveTranslateRouteParams, RouteParams } from "#/routes/params";
import { GlobalRoutes } from "#/routes/routes";
import { AmplitudeLogTypes, amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { AppRater } from "#/services/storeReview";
import { SessionLogStatusBanner } from "#/session_log/SessionLogStatusBanner";
import { selectAutoplayTakeTurns, selectTextScaleMultiplier } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { openBackTranslationBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { LiveTranslateOutputBox } from "../box/LiveTranslateOutputBox";
import { RecordAndLanguageButtons } from "../buttons/RecordAndLanguageButtons";
import { type Side, useSides } from "../buttons/useSides";
import { openLanguagePicker } from "../cycles/languagePickers";
import { changeTurn, selectTurn } from "../liveTranslateSection";
import { liveTranslateStyles } from "../look/liveTranslateStyles";
import { VerifiedTranslationFrame } from "../look/VerifiedTranslationFrame";
import { getTextToSpeechDialect } from "../speech/machineVoice";
import { openTurn } from "../turns/openTurn";
import type { NewTurn } from "../turns/SpokenTurn";
import { FailedTranslation } from "./FailedTranslation";
import { useBoxSpeech } from "./useBoxSpeech";
import { useTurnTranslation } from "./useTurnTranslation";

const { Driver, Responder } = LiveTranslateRole;
type OutputRoute = RouteProp<RouteParams, typeof GlobalRoutes.LiveTranslateOutput>;

/** The result of one turn: the entered text in one box, its translation in the other. */
export function LiveTranslateOutputScreen() {
  const { params } = useRoute<OutputRoute>();
  // A new `cycleId` remounts the whole output, so the armed state, the scroll position and the
  // effect that runs once at mount all start afresh for each turn.
  return <TurnOutput key={`lt-output-${params?.cycleId ?? 0}`} params={params ?? {}} />;
}

function TurnOutput({ params }: { params: LiveTranslateRouteParams }) {
  const { name: routeName } = useRoute();
  const navigation = useNavigation<AppNavigation>();
  const dispatch = useAppDispatch();
  const { isLandscape } = useMediaQueries();
  const { bottom } = useSafeAreaInsets();
  const turn = useAppSelector((state) => selectTurn(state, params.cycleId));
  const { text = "" } = turn ?? {};
  // Once the turn exists its own `questionId` counts, even when undefined. The route's `labelId`
  // stands in only while there is no turn.
  const questionId = turn ? turn.questionId : params.labelId;
  const isReply = questionId !== undefined;
  const { driver, responder } = useSides(isReply);
  // A missing turn is treated like one of the driver's, so the boxes have a direction before the
  // store has an entry.
  const [source, target] = turn?.speaker === Responder ? [responder, driver] : [driver, responder];
  const textScaleMultiplier = useAppSelector(selectTextScaleMultiplier);
  const labels = {
    driver: useAppText("liveTranslateSourceLanguageInput"),
    responder: useAppText("liveTranslateTargetLanguageInput"),
  };
  // Gets the languages that the sides have now, not those the turn was made with, so a change of
  // language leads to a new translation.
  const translation = useTurnTranslation(turn, source.language, target.language);
  const { verified, machine, isFocused } = translation;

  // The user may have chosen the same language for both sides.
  const isOneLanguage = source.language?.languageCode === target.language?.languageCode;
  // Set for machine results only. A verified result reaches its box through `verifiedLabel`, and
  // back translation does nothing for it.
  const translatedText = machine?.translatedText;
  const scroll = useRef<ScrollView>(null);
  // The least height is multiplied by the text scale below. Stacked boxes at scale 1 get 320, at
  // 1.3 still 320 × 1.3 = 416, and at 1.5 they get 370 × 1.5 = 555.
  const stackedHeight =
    textScaleMultiplier > 1.3 ? LEAST_HEIGHT.stackedLarge : LEAST_HEIGHT.stacked;
  const leastHeight = isLandscape ? LEAST_HEIGHT.sideBySide : stackedHeight;
  const hasResult = !!verified || !!machine;
  // Depends on whether there is a result, not on which one: replacing one result with another
  // doesn't move the page, while turning the device does.
  useEffect(() => {
    if (!hasResult) return;
    // In large text only one box may fit on the screen: shows the one with the translation.
    if (target.role === Responder && !isLandscape) scroll.current?.scrollToEnd();
    else scroll.current?.scrollTo({ y: 0 });
  }, [hasResult, isLandscape, target.role]);
  const getSpeech = useBoxSpeech();
  // Both automatic and manual playback end up here, so the check keeps a replay from dispatching
  // the same change again.
  const markHeard = () => {
    if (turn && !turn.isHeard) dispatch(changeTurn({ id: turn.id, isHeard: true }));
  };
  const autoplay = useAutoplayOnce(
    turn?.isHeard ?? false,
    getResultKey(
      params.cycleId,
      verified?.target,
      getTextToSpeechDialect(target.language, target.dialect),
      translatedText,
    ),
  );
  // Silencing alone would stop only what is playing now. Without disarming, a result that arrives
  // a moment later could still start by itself.
  const fallSilent = () => {
    autoplay.disarm();
    voice.silence();
  };

  // `questionId` is set last, so the next turn stays with the question of this one. `after` names
  // the cycle it follows, and the output route is listed for pruning only where the caller asks
  // for it.
  const openNext = (next: Omit<NewTurn, "id" | "questionId">, shouldPrune = false) =>
    openTurn(
      navigation,
      { ...next, questionId },
      {
        ...params,
        inputMode: "text",
        after: params.cycleId,
        pruneRouteNames: shouldPrune ? [GlobalRoutes.LiveTranslateOutput] : [],
      },
    );
  // After a reload or from a copied address the text is missing, so the input screen opens instead.
  const beginWithText = useEffectEvent(() => {
    // Text of nothing but spaces counts as missing. The speaker is taken from the turn, then from
    // the route's `inputRole`, and is the driver if neither is known.
    if (text.trim() === "" && routeName === GlobalRoutes.LiveTranslateOutput)
      openNext({ speaker: turn?.speaker ?? params.inputRole ?? Driver }, true);
  });
  // Checked once at mount. The empty dependency list keeps later changes of the text from sending
  // the user away.
  useEffect(() => beginWithText(), []);
  // Going back means editing the same text for the same speaker, not returning to whatever screen
  // came before. The handler is active only with the focus, so a screen beneath another one
  // doesn't react.
  useBackPress(() => {
    openNext({ speaker: source.role, text }, true);
    return true;
  }, isFocused && !isWebBuild);

  // Silences before the picker opens. The screen stays disarmed until its next focus event, so
  // nothing starts to play behind the picker.
  const pickLanguage = (role: LiveTranslateRole) => {
    fallSilent();
    openLanguagePicker(navigation, role);
  };
  const openBackTranslation = () => {
    // Also ends here for a verified result, which has no `translatedText`, so nothing is logged or
    // opened then.
    if (!source.language || !target.language || !translatedText) return;
    // Not awaited, so the sheet doesn't wait for the log. The characters counted are those of the
    // entered text, not of the translation.
    void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_BACK_TRANSLATION_TRIGGERED, {
      sourceCultureCode: source.language.languageCode,
      targetCultureCode: target.language.languageCode,
      amountOfCharacters: text.length,
      liveTranslateMode: isReply ? "reply" : "tab",
    });
    dispatch(
      openBackTranslationBottomSheet({
        sourceTranslation: text,
        targetTranslation: translatedText,
        sourceLanguage: source.language,
        targetLanguage: target.language,
        sourceRole: source.role,
      }),
    );
  };

  // Called for both sides in a fixed order, so the driver's box stays first whoever spoke. Only
  // the box that isn't the source gets the loading state, the failure message and the autoplay
  // key.
  const renderBox = (side: Side) => {
    const { role, language, dialect, name, nativeName } = side;
    const isSource = role === source.role;
    // A language that isn't set counts as one without machine translation. This covers the box's
    // own language only; trying again also needs the source language to support it and the two
    // languages to differ.
    const canTranslate = language?.capabilities.machineTranslation === true;
    const shownText = isSource ? text : translatedText;
    return (
      <LiveTranslateOutputBox
        key={role}
        isOutputScreen
        role={role}
        languageName={name}
        nativeLanguageName={role === Responder ? nativeName : undefined}
        languageCode={language?.languageCode}
        missingLTSupport={!canTranslate}
        accessibilityLabel={labels[role]}
        isSourceLanguage={isSource}
        text={shownText}
        verifiedLabel={isSource ? verified?.source : verified?.target}
        accuracyScore={isSource ? undefined : machine?.accuracyScore}
        loading={!isSource && translation.isTranslating}
        emphasizeText={!isSource}
        emptyStateAccessory={
          !isSource && (translation.hasFailed || isOneLanguage) ? (
            <FailedTranslation
              canTryAgain={
                !isOneLanguage && canTranslate && !!source.language?.capabilities.machineTranslation
              }
              onTryAgain={translation.tryAgain}
            />
          ) : undefined
        }
        onEdit={isSource && canTranslate ? () => openNext({ speaker: role, text }) : undefined}
        onNewTranslation={
          canTranslate ? () => openNext({ speaker: role }) : () => pickLanguage(role)
        }
        onLanguagePress={isReply ? undefined : () => pickLanguage(role)}
        onBackTranslation={isSource ? undefined : openBackTranslation}
        getSpeech={getSpeech(role, shownText, language, dialect)}
        autoPlayRequestKey={isSource ? undefined : autoplay.wantedKey}
        onAutoPlayConsumed={markHeard}
        onTranslationPlayed={isSource ? undefined : markHeard}
        onVerifiedTranslationPlaybackFinished={() => AppRater.scheduleAutomaticPrompt()}
        currentDriverLanguage={driver.language}
      />
    );
  };

  // The buttons stand outside the scroll view and stay in reach when the boxes are taller than the
  // screen. Their padding clears the bottom inset: an inset of 34 gives at least 46.
  return (
    <>
      <View style={styles.banner}>
        <SessionLogStatusBanner />
      </View>
      <ScrollView ref={scroll} contentContainerStyle={styles.page}>
        <View style={[styles.boxes, { minHeight: leastHeight * textScaleMultiplier }]}>
          <VerifiedTranslationFrame
            verified={!!verified}
            flexDirection={isLandscape ? "row" : "column"}
            textScaleMultiplier={textScaleMultiplier}
          >
            {renderBox(driver)}
            {renderBox(responder)}
          </VerifiedTranslationFrame>
        </View>
      </ScrollView>
      <View
        style={[
          styles.buttons,
          { paddingBottom: Math.max(liveTranslateStyles.paddingBottom, bottom + 12) },
        ]}
      >
        <RecordAndLanguageButtons onBeforeMicPress={fallSilent} />
      </View>
    </>
  );
}

/** Leaves room for a few lines in each box. Smaller screens scroll. */
const LEAST_HEIGHT = { stacked: 320, stackedLarge: 370, sideBySide: 200 };

/** Identifies a result, so that it plays automatically only once. */
function getResultKey(
  cycleId = 0,
  label: { id: number; variants: { soundChecksum: string; text: string }[] } | undefined,
  dialect: string | undefined,
  translatedText: string | undefined,
): string | undefined {
  // Only the first wording counts. A label with none falls through to the key of the machine
  // result.
  const [variant] = label?.variants ?? [];
  // The wording itself takes the place of an empty checksum: label 7 in cycle 3 with the text
  // "Hola" gives `verified:3:7:Hola`.
  if (label && variant)
    return `verified:${cycleId}:${label.id}:${variant.soundChecksum || variant.text}`;
  // Without a dialect to speak in there is no key and so no automatic playback. As the dialect is
  // part of the key, the same text in another dialect counts as a new result.
  return dialect && translatedText ? `streamed:${cycleId}:${dialect}:${translatedText}` : undefined;
}

/**
 * Gives the key of the result to play automatically. After `disarm` there is none until the screen has the focus
 * again.
 */
function useAutoplayOnce(isHeard: boolean, resultKey: string | undefined) {
  const navigation = useNavigation<AppNavigation>();
  const isOn = useAppSelector(selectAutoplayTakeTurns);
  // The screen may have the focus already when this mounts, so the first value is asked for
  // instead of waiting for an event.
  const [isArmed, setIsArmed] = useState(() => navigation.isFocused());
  // Armed by the event itself: before all its listeners have run, the screen's speech player is still inactive.
  useEffect(() => {
    const stopListening = [
      navigation.addListener("focus", () => setIsArmed(true)),
      navigation.addListener("blur", () => setIsArmed(false)),
    ];
    // `addListener` returns the function that removes the listener, so both are removed when the
    // screen goes.
    return () => stopListening.forEach((stop) => stop());
  }, [navigation]);
  return {
    wantedKey: isOn && isArmed && !isHeard ? resultKey : undefined,
    // Doesn't mark the turn as heard: a result that was cut off this way can still play once the
    // screen has the focus again.
    disarm: () => setIsArmed(false),
  };
}

/**
 * The page grows to fill a tall screen, while the boxes never shrink below their least height,
 * which is what makes a small screen scroll.
 */
const styles = StyleSheet.create({
  banner: { paddingHorizontal: designSystemSizes.layout.gutter },
  page: { flexGrow: 1 },
  buttons: { paddingTop: liveTranslateStyles.gapBetweenBoxesAndLanguagePickers },
  boxes: { flexGrow: 1, flexShrink: 0 },
});
