/*
 * Shows a bottom sheet with three boxes: the original text, its translation, and that translation
 * turned back into the original language. The store holds the sheet's texts, languages and role.
 * Opening the sheet mounts the boxes, which starts the request, and closing it unmounts them, so a
 * late answer is dropped. The measured height of the frame and the state of the middle box decide
 * how much room the boxes share.
 */
import { useEffect, useRef, useState } from "react";
import { type LayoutChangeEvent, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { BottomSheet } from "#/design/sheets/BottomSheet";
import { BottomSheetScrollView } from "#/design/sheets/BottomSheetScrollView";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { designSystemSizes } from "#/design/tokens/sizes";
import { selectCurrentOrganization } from "#/organization/accountSection";
import type { Language } from "#/services/records";
import {
  selectActiveSourceLiveTranslateDialect,
  selectActiveTargetLiveTranslateDialect,
  selectLiveTranslateSourceLanguage,
} from "#/state/settingsSection";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  closeBackTranslationBottomSheet,
  selectBackTranslationBottomSheet,
} from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { alertGeneral } from "#/texts/generalAlert";
import { LiveTranslateOutputBox } from "../box/LiveTranslateOutputBox";
import { getOppositeLiveTranslateRole } from "../oppositeRole";
import { useBoxSpeech } from "../output/useBoxSpeech";
import { fetchMachineTranslation } from "../translation/fetchMachineTranslation";

/** Lets staff check a machine translation: it is translated back into the language it came from. */
export function BackTranslationBottomSheet() {
  const dispatch = useAppDispatch();
  // The title row's button closes the sheet through this handle; the store is changed in
  // `onClose`.
  const sheet = useRef<SheetHandle>(null);
  const { sourceLanguage, targetLanguage, visible } = useAppSelector(
    selectBackTranslationBottomSheet,
  );
  const title = useAppText("liveTranslateBackTranslation_title");
  // The hooks above come before this return because their number must not change between renders.
  // Past it both languages are known to exist, so `Boxes` can require them.
  if (!visible || !sourceLanguage || !targetLanguage) return null;
  return (
    <BottomSheet
      bottomSheetRef={sheet}
      snapPoints={["95%"]}
      contentIsScrollable
      onClose={() => dispatch(closeBackTranslationBottomSheet())}
    >
      <BottomSheetOrModalTitleRow title={title} onCancelPress={() => sheet.current?.close()} />
      <Boxes sourceLanguage={sourceLanguage} targetLanguage={targetLanguage} title={title} />
    </BottomSheet>
  );
}

const codeOf = ({ machineTranslationLanguageCode }: Language) =>
  machineTranslationLanguageCode ?? "";

/** Translates the translation back. `text` is undefined while loading and after a failure. */
function useBackTranslation(sourceLanguage: Language, targetLanguage: Language) {
  const { targetTranslation } = useAppSelector(selectBackTranslationBottomSheet);
  const organizationId = useAppSelector(selectCurrentOrganization)?.id;
  const [text, setText] = useState<string>();
  // Starts as true so that the first render already shows the spinner, before the effect has sent
  // the request.
  const [loading, setLoading] = useState(true);
  // The direction is reversed: after a translation from English to Spanish, `from` is Spanish and
  // `to` is English.
  const from = codeOf(targetLanguage);
  const to = codeOf(sourceLanguage);
  useEffect(() => {
    // The cleanup runs on closing and before a new request, so only the latest request may set the
    // state or raise the alert.
    let isOpen = true;
    const translation = fetchMachineTranslation({
      text: targetTranslation,
      sourceLanguage: from,
      targetLanguage: to,
      liveTranslateMode: "back-translation",
      organizationId,
    });
    void translation.then((result) => {
      if (!isOpen) return;
      // A failed request gives no result: the text becomes undefined, the spinner stops and an
      // alert appears.
      setText(result?.translatedText);
      setLoading(false);
      if (!result) void alertGeneral();
    });
    return () => {
      isOpen = false;
    };
  }, [from, to, targetTranslation, organizationId]);
  return { text, loading };
}

interface BoxesProps {
  sourceLanguage: Language;
  targetLanguage: Language;
  title: string;
}

function Boxes({ sourceLanguage, targetLanguage, title }: BoxesProps) {
  const { bottom } = useSafeAreaInsets();
  const { sourceTranslation, targetTranslation, sourceRole } = useAppSelector(
    selectBackTranslationBottomSheet,
  );
  const driverDialect = useAppSelector(selectActiveSourceLiveTranslateDialect);
  const responderDialect = useAppSelector(selectActiveTargetLiveTranslateDialect);
  const currentDriverLanguage = useAppSelector(selectLiveTranslateSourceLanguage);
  // This text is in the source language, so the last box takes the role, language and dialect of
  // the first.
  const back = useBackTranslation(sourceLanguage, targetLanguage);
  // Belongs to the translation box, which starts collapsed. It is kept here because the room for
  // all three boxes depends on it.
  const [minimized, setMinimized] = useState(true);
  const [height, setHeight] = useState(0);
  const getSpeech = useBoxSpeech();
  // Dialects are stored per speaker, not per direction. If the responder spoke, the source text
  // gets the responder's dialect and the translation the driver's.
  const isFromDriver = sourceRole === LiveTranslateRole.Driver;
  const sourceDialect = isFromDriver ? driverDialect : responderDialect;
  const targetDialect = isFromDriver ? responderDialect : driverDialect;

  // A collapsed box isn't counted, so the other two get its room. With a height of 700 that is 600
  // for two boxes, or 644 for three once it is open. Before the first layout the height is 0, and
  // the maximum keeps the result from being negative.
  const shared = {
    isInBottomSheet: true,
    hideActionBar: true,
    currentDriverLanguage,
    availableHeight: Math.max(0, height - (minimized ? 100 : 56)),
    numberOfBoxes: minimized ? 2 : 3,
  };
  // Measures the frame and not the scrolled content, because the boxes are sized from this value
  // and their height would feed back into it.
  const measure = ({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height);
  return (
    <View style={styles.frame} onLayout={measure}>
      <BottomSheetScrollView contentContainerStyle={[styles.boxes, { paddingBottom: bottom + 20 }]}>
        <LiveTranslateOutputBox
          {...shared}
          languageName={useAppText("liveTranslateBackTranslation_inputTitle")}
          languageCode={sourceLanguage.languageCode}
          role={sourceRole}
          text={sourceTranslation}
          isSourceLanguage
          accessibilityLabel={useAppText("liveTranslateSourceLanguageInput")}
          getSpeech={getSpeech(
            "back-translation-source",
            sourceTranslation,
            sourceLanguage,
            sourceDialect,
          )}
        />
        <LiveTranslateOutputBox
          {...shared}
          languageName={useAppText("liveTranslateBackTranslation_outputTitle")}
          languageCode={targetLanguage.languageCode}
          role={getOppositeLiveTranslateRole(sourceRole)}
          text={targetTranslation}
          emphasizeText
          minimized={minimized}
          setMinimized={setMinimized}
          accessibilityLabel={useAppText("liveTranslateTargetLanguageInput")}
          getSpeech={getSpeech(
            "back-translation-target",
            targetTranslation,
            targetLanguage,
            targetDialect,
          )}
        />
        <LiveTranslateOutputBox
          {...shared}
          languageName={title}
          languageCode={sourceLanguage.languageCode}
          role={sourceRole}
          text={back.text}
          loading={back.loading}
          isSourceLanguage
          hidePlaceholderText
          accessibilityLabel={useAppText("liveTranslateReverseTranslationOutput")}
          getSpeech={getSpeech("back-translation-output", back.text, sourceLanguage, sourceDialect)}
        />
      </BottomSheetScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  boxes: { gap: 20, paddingHorizontal: designSystemSizes.layout.gutter },
});
