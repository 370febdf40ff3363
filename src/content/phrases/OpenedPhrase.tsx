import ImageIcon from "lucide-react-native/icons/image";
import Languages from "lucide-react-native/icons/languages";
import ListPlus from "lucide-react-native/icons/list-plus";
import Maximize from "lucide-react-native/icons/maximize-2";
import { useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import type { Icon } from "#/design/icons/Icon";
import { showTranslation, type TranslationPlayer } from "#/design/overlays/shownTranslation";
import { TranslationActionBar } from "#/live_translate/look/TranslationActionBar";
import type { TranslationVariant } from "#/services/records";
import { selectTargetLanguage, selectUserLanguage } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { openBackTranslationBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { selectLabelImages } from "#/texts/labelImagesSection";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import type { PhraseColors } from "./phraseColors";
import type { PhraseWrapperProps } from "./PhraseWrapperProps";
import { TargetTranslation } from "./TargetTranslation";

interface OpenedPhraseProps extends PhraseWrapperProps {
  targetVariant?: TranslationVariant;
  sourceVariant?: TranslationVariant;
  colors: PhraseColors;
}

/** The open part of a phrase: its translation and the actions for it. */
export function OpenedPhrase(props: OpenedPhraseProps) {
  const { localizedPhrase, targetVariant, sourceVariant, colors } = props;
  const player = useRef<TranslationPlayer>(null);
  const { id, sensitive } = localizedPhrase;
  const dispatch = useAppDispatch();
  const [machineText, setMachineText] = useState<string>();
  const hasImages = useAppSelector((state) => !!selectLabelImages(state)?.[id]?.length);
  const isBackTranslationOn = useFeatureFlag({ appTextKey: "liveTranslateBackTranslation_title" });
  const labels = {
    add: useAppText("playlists_addPhraseToPlaylist"),
    image: useAppText("imageSupport_showImageSupport"),
    backTranslation: useAppText("liveTranslateBackTranslation_title"),
    fullscreen: useAppText("fullscreenTranslation_openFullscreenViewer"),
  };
  const translationText = targetVariant?.text ?? machineText;

  const openViewer = (activeTab: "image" | "translation") =>
    showTranslation(
      {
        activeTab,
        translationText,
        translationLanguage: selectTargetLanguage(getStore().getState())?.languageCode,
        phraseId: id,
      },
      player.current,
    );
  const openBackTranslation = () => {
    const state = getStore().getState();
    const sourceLanguage = selectUserLanguage(state);
    const targetLanguage = selectTargetLanguage(state);
    if (!sourceLanguage || !targetLanguage || !machineText) return;
    dispatch(
      openBackTranslationBottomSheet({
        sourceTranslation: sourceVariant?.text ?? "",
        targetTranslation: machineText,
        sourceLanguage,
        targetLanguage,
        sourceRole: LiveTranslateRole.Driver,
      }),
    );
  };

  return (
    <>
      <TargetTranslation
        phraseId={id}
        targetVariant={targetVariant}
        sourceVariant={sourceVariant}
        sensitiveWarning={sensitive}
        colors={colors}
        player={player}
        onPhraseStopPlaying={props.onPhraseStopPlaying}
        onTranslationUsed={props.onTranslationUsed}
        onMachineTranslatedTextChange={setMachineText}
      />
      <TranslationActionBar style={styles.actions}>
        {props.isTutorial ? null : (
          <View style={styles.first}>
            <Action
              icon={ListPlus}
              label={labels.add}
              colors={colors}
              onPress={() => props.openPlaylistBottomSheet(id)}
            />
          </View>
        )}
        {hasImages ? (
          <Action
            icon={ImageIcon}
            label={labels.image}
            colors={colors}
            onPress={() => {
              props.onImageSupportOpen(id);
              openViewer("image");
            }}
          />
        ) : null}
        {!targetVariant && machineText && isBackTranslationOn ? (
          <Action
            icon={Languages}
            label={labels.backTranslation}
            colors={colors}
            onPress={openBackTranslation}
          />
        ) : null}
        {translationText ? (
          <Action
            icon={Maximize}
            label={labels.fullscreen}
            colors={colors}
            onPress={() => openViewer("translation")}
          />
        ) : null}
      </TranslationActionBar>
    </>
  );
}

interface ActionProps {
  icon: Icon;
  label: string;
  colors: PhraseColors;
  onPress: () => void;
}

const Action = ({ icon: Glyph, label, colors, onPress }: ActionProps) => (
  <TranslationActionBar.Action accessibilityLabel={label} iconWidth={22} onPress={onPress}>
    {({ pressed }) => (
      <Glyph width={22} height={22} color={pressed ? colors.pressedIcon : colors.icon} />
    )}
  </TranslationActionBar.Action>
);

const styles = StyleSheet.create({
  actions: { marginBottom: 4, marginHorizontal: 8 },
  first: { marginRight: "auto" },
});
