/*
 * Shows in a bottom sheet what one language supports: speech input, speech output and verified
 * phrases, each as an icon with a line of text and sometimes a note. The language comes from the
 * store, and the sheet is mounted only while one is set there. Icons and support flags come from
 * the same finders that draw the small icons in the language lists, so the two views agree.
 * Outside web builds, a language with verified phrases also gets a row that downloads or removes
 * it, following its current offline status.
 */
import { type ReactNode, useRef } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { DownloadIndicator } from "#/content/offline/DownloadIndicator";
import { addOfflineLanguage, removeOfflineLanguage } from "#/content/soundSections";
import { useLanguageOfflineStatus } from "#/content/offline/useLanguageOfflineStatus";
import { useOfflineStatusText } from "#/content/offline/useOfflineStatusText";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  closeLanguageInformationBottomSheet,
  selectLanguageInformationBottomSheet,
} from "#/state/uiSection";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import type { Icon } from "#/design/icons/Icon";
import { BottomSheet } from "#/design/sheets/BottomSheet";
import { BottomSheetScrollView } from "#/design/sheets/BottomSheetScrollView";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { isWebBuild } from "#/platform/target";
import type { Language } from "#/services/records";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import { speechInputIcon, speechOutputIcon, verifiedPhrasesIcon } from "./LanguageCapabilities";

/** The global sheet that tells what a language offers. */
export function LanguageInformationBottomSheetHoc() {
  // The language itself is the switch: closing goes through the store, and once no language is
  // left there the sheet is unmounted.
  const { language } = useAppSelector(selectLanguageInformationBottomSheet);
  return language ? <LanguageInformationBottomSheet language={language} /> : null;
}

/**
 * Kept outside the component so that each render passes the same array and the sheet doesn't see
 * new snap points.
 */
const snapPoints = ["60%", "80%"];

function LanguageInformationBottomSheet({ language }: { language: Language }) {
  const dispatch = useAppDispatch();
  const sheet = useRef<SheetHandle>(null);
  const { capabilities } = language;
  const speechToText = useAppText("speechToText");
  const textToSpeech = useAppText("textToSpeech");
  // Shown under speech output when verified phrases are the only source of sound. With a machine
  // voice the note is left out, and without either source Fact shows its own unavailable text.
  const recordedOnly = useAppText("languageDetails_recordedLanguageInfoText");
  const phrases = useVerifiedPhrasesTexts(language);

  return (
    <BottomSheet
      bottomSheetRef={sheet}
      snapPoints={snapPoints}
      contentIsScrollable
      onClose={() => dispatch(closeLanguageInformationBottomSheet())}
    >
      <BottomSheetOrModalTitleRow
        title={language.name}
        onCancelPress={() => sheet.current?.close()}
      />
      <BottomSheetScrollView testID="language-information" contentContainerStyle={styles.content}>
        {capabilities.verifiedPhrases && !isWebBuild ? <OfflineRow language={language} /> : null}
        <Fact {...speechInputIcon(capabilities)} text={speechToText} />
        <Fact
          {...speechOutputIcon(capabilities)}
          text={textToSpeech}
          note={
            !capabilities.machineVoice && capabilities.verifiedPhrases ? recordedOnly : undefined
          }
        />
        <Fact
          {...verifiedPhrasesIcon(capabilities)}
          text={phrases.title}
          note={phrases.description}
        />
      </BottomSheetScrollView>
    </BottomSheet>
  );
}

/**
 * Picks the title and description for the verified phrases. All four texts are read before any
 * choice is made, because hooks have to run in the same order on every render.
 */
function useVerifiedPhrasesTexts({
  name,
  baseLanguageName,
  numberOfVerifiedPhrases,
  capabilities,
}: Language) {
  const plainTitle = useAppText("verifiedPhrases");
  const countedTitle = useAppText("languageDetails_verifiedPhrasesTitle");
  const description = useAppText("languageDetails_verifiedTranslationsDescription");
  const baseDescription = useAppText("languageDetails_baseLanguageDescription");
  // A count of 250 is filled into the counted title, while a count of 0 or a missing one gives the
  // plain title, so "0" is never shown. The description is left out without verified phrases;
  // otherwise a language with a base language names both, and one without gets the general text.
  return {
    title: numberOfVerifiedPhrases
      ? fillPlaceholders(countedTitle, { verified_phrases_count: numberOfVerifiedPhrases })
      : plainTitle,
    description: !capabilities.verifiedPhrases
      ? undefined
      : baseLanguageName
        ? fillPlaceholders(baseDescription, {
            language_name: name,
            base_language_name: baseLanguageName,
          })
        : description,
  };
}

/**
 * One capability as a row. The finders' results are spread into it, so their keys have to match
 * the names icon and isSupported.
 */
function Fact(props: { icon: Icon; isSupported: boolean; text: string; note?: string }) {
  const { icon: Drawing, isSupported, text, note } = props;
  const color = isSupported ? atomColors.N80Jet : atomColors.N60SpanishGray;
  // A grey tone alone says nothing to a screen reader.
  const unavailable = useAppText("linguisticLab_resourceUnavailable");
  // The unavailable text replaces the note instead of joining it, so a note passed for an
  // unsupported capability isn't shown. A supported one without a note gets no second line.
  const words = isSupported ? note : unavailable;
  return (
    <Row icon={<Drawing width={24} height={24} color={color} />}>
      <AppTextSecondary style={!isSupported && styles.unsupported}>{text}</AppTextSecondary>
      {words ? (
        <AppTextSecondary fontSizeMultiplier={13 / 15} style={styles.note}>
          {words}
        </AppTextSecondary>
      ) : null}
    </Row>
  );
}

/**
 * The common layout of facts and the offline row. The fixed icon column keeps the texts of both
 * aligned, and the text column takes the rest of the width so that long notes wrap.
 */
const Row = ({ icon, children }: { icon: ReactNode; children: ReactNode }) => (
  <View style={styles.row}>
    <View style={styles.icon}>{icon}</View>
    <View style={styles.texts}>{children}</View>
  </View>
);

/** Keeps the language on the device, or removes it, at once. */
function OfflineRow({ language }: { language: Language }) {
  const dispatch = useAppDispatch();
  // This one status drives the indicator, the text and the action, so what the row shows and what
  // a press does can't drift apart. The dispatched action is chosen from the status of the latest
  // render: a language already kept offline is removed, another one is added.
  const offlineStatus = useLanguageOfflineStatus(language);
  const statusText = useOfflineStatusText(offlineStatus);
  // Stands in when the status has no text of its own, so the button is never without a label.
  const download = useAppText("download");
  return (
    <Pressable
      role="button"
      testID="language-information-offline"
      onPress={() =>
        dispatch(
          offlineStatus.isOfflineLanguage
            ? removeOfflineLanguage({ language })
            : addOfflineLanguage({ language }),
        )
      }
    >
      {({ pressed }) => (
        <Row
          icon={
            <DownloadIndicator
              offlineStatus={offlineStatus}
              isSelected
              size={24}
              pressed={pressed}
            />
          }
        >
          <AppTextSecondary style={styles.link}>{statusText || download}</AppTextSecondary>
        </Row>
      )}
    </Pressable>
  );
}

/**
 * Read when the module loads, before any component renders, so the components above can use the
 * styles built from it.
 */
const { insetGutter, iconLabelSpacing } = designSystemSizes.layout;

const styles = StyleSheet.create({
  content: { paddingHorizontal: insetGutter, paddingBottom: 32, gap: 8 },
  row: {
    flexDirection: "row",
    gap: iconLabelSpacing,
    minHeight: MIN_PRESSABLE_SIZE,
    paddingVertical: 12,
  },
  icon: { width: 24, alignItems: "center" },
  texts: { flex: 1, gap: 4 },
  unsupported: { color: theme.text.pale },
  note: { color: atomColors.N70DavysGray },
  link: { color: theme.text.link },
});
