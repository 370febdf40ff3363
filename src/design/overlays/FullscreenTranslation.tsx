/*
 * Fills the screen with the translation held in the store, or with a picture of the phrase if
 * there is one and its tab is chosen. The outer component mounts `Viewer` only while the store
 * says it is visible, so each opening starts with fresh refs and measurements. The close button,
 * the back key and a change of route all end in `hideTranslation`, which takes the place of a
 * closing callback.
 */
import { useEffect, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { selectCurrentRouteParams } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectFullScreenViewer } from "#/state/uiSection";
import { target } from "#/platform/target";
import { atomColors } from "#/design/tokens/atomColors";
import { useAppText } from "#/texts/appText";
import { selectLabelImages } from "#/texts/labelImagesSection";
import { FullscreenBar } from "./fullscreen/FullscreenBar";
import { FullscreenPicture } from "./fullscreen/FullscreenPicture";
import { FullscreenPlayButton } from "./fullscreen/FullscreenPlayButton";
import { FullscreenText } from "./fullscreen/FullscreenText";
import { hideTranslation, playOrStopShown } from "./shownTranslation";
import { useBackPress } from "./useBackPress";
import { useFocusInside } from "./useFocusInside";

/** Shows one translation as large as it fits, for the patient to read. */
export function FullscreenTranslation() {
  // The condition stands outside `Viewer` so that its back key, focus and route hooks exist only
  // while it is shown.
  return useAppSelector((state) => selectFullScreenViewer(state).visible) ? <Viewer /> : null;
}

function Viewer() {
  const viewer = useAppSelector(selectFullScreenViewer);
  const { phraseId, hasPlaybackControl } = viewer;
  // Only the first picture of a phrase is used. Without a phrase or a picture the bar gets no tab
  // and the text is shown, whatever `activeTab` says.
  const picture = useAppSelector((state) =>
    phraseId === undefined ? undefined : selectLabelImages(state)?.[phraseId]?.[0],
  );
  const noTranslation = useAppText("fullscreenTranslation_noTranslationAvailable");
  const label = useAppText("fullscreenTranslation_openFullscreenViewer");
  const insets = useSafeAreaInsets();
  const layer = useRef<View>(null);
  // Undefined until the first layout. The play button lies over the text, so `FullscreenText` has
  // to know how much room to leave.
  const [playbackAreaHeight, setPlaybackAreaHeight] = useState<number>();

  useBackPress(() => {
    hideTranslation();
    return true;
  });
  useFocusInside(layer);
  useCloseOnRouteChange();

  // An empty translation also gives the fallback. That is a text of the app, so it is passed on
  // without the translation's language.
  const text = viewer.translationText || noTranslation;
  const isTextShown = !picture || viewer.activeTab === "translation";
  // With an inset of 34, `least` is 46: Android gets 46 + 8 = 54 below the button, other platforms
  // round(46 / 3) + 8 = 23. Without an inset it is 20 and 12.
  const least = Math.max(8, insets.bottom + 12);
  const belowButton = (target === "android" ? least : Math.max(4, Math.round(least / 3))) + 8;

  return (
    <View
      ref={layer}
      role="dialog"
      aria-modal
      accessibilityViewIsModal
      // Not the sentence: it stands inside, and would be read twice.
      aria-label={label}
      tabIndex={-1}
      style={styles.layer}
    >
      <FullscreenBar
        onClose={hideTranslation}
        shownTab={picture ? (isTextShown ? "translation" : "image") : undefined}
      />
      <View style={styles.body}>
        {isTextShown ? (
          <>
            <FullscreenText
              text={text}
              language={viewer.translationText ? viewer.translationLanguage : undefined}
              reservedBottom={hasPlaybackControl ? playbackAreaHeight : 0}
            />
            {hasPlaybackControl ? (
              <View
                style={[styles.playback, { paddingBottom: belowButton }]}
                onLayout={(event) => setPlaybackAreaHeight(event.nativeEvent.layout.height)}
              >
                <FullscreenPlayButton
                  isActive={viewer.isPlaybackActive}
                  isLoading={viewer.isPlaybackLoading}
                  onPress={playOrStopShown}
                />
              </View>
            ) : null}
          </>
        ) : (
          <FullscreenPicture uri={picture} description={text} />
        )}
      </View>
    </View>
  );
}

/** Closes when the screen below changes. */
function useCloseOnRouteChange() {
  const name = useAppSelector(selectCurrentRouteParams)?.name;
  // The route that was current on opening. If none was known then, the effect takes the first name
  // that comes.
  const openedOn = useRef(name);
  useEffect(() => {
    // A missing name neither closes the viewer nor overwrites the remembered one: from "A" to
    // nothing and back to "A" it stays open, and from nothing to "B" it closes.
    if (name && openedOn.current && name !== openedOn.current) hideTranslation();
    else openedOn.current = name || openedOn.current;
  }, [name]);
}

/**
 * `playback` needs its own background, since the text can scroll or reach beneath it.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, zIndex: 300, backgroundColor: atomColors.N10White },
  body: { flex: 1, paddingHorizontal: 24, paddingBottom: 24 },
  playback: {
    position: "absolute",
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: "center",
    backgroundColor: atomColors.N10White,
  },
});
