/*
 * Lets the user try the chosen playlist and asks, after the first phrase has played, whether to go
 * on or leave. Progress runs from "trying" through "asked" to "exploring", and only the last shows
 * the overlay with the button for leaving. Both answers close the popup and are logged.
 */
import { useIsFocused, useNavigation, useRoute } from "@react-navigation/native";
import { useLayoutEffect, useMemo, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { closePopup, openPopup } from "#/design/overlays/popupSection";
import { showTabs } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import type { ContentGroup } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { ContentGroupPlaylistHoc } from "../groups/ContentGroupPlaylist";
import { StickyOverlay } from "./StickyOverlay";
import { TutorialCompletedPopup } from "./TutorialCompletedPopup";

const here = Routes.TutorialTryPlaylist;

/** The tutorial's last screen: the chosen playlist, to be used like any other. */
export function TryYourPlaylistHoc() {
  // The id may be a string or missing. Number turns "12" into 12 and undefined into NaN, which
  // finds no group, so nothing is drawn.
  const { contentGroupId } = (useRoute().params ?? {}) as { contentGroupId?: number | string };
  const contentGroup = useAppSelector(
    (state) => selectNormalizedContentGroups(state)[Number(contentGroupId)],
  );
  // Keeps the same array until the group changes, instead of passing a new one down at each
  // render.
  const labelIds = useMemo(
    () => contentGroup?.sections.flatMap((section) => section.labelIds) ?? [],
    [contentGroup],
  );
  return contentGroup ? <TryYourPlaylist contentGroup={contentGroup} labelIds={labelIds} /> : null;
}

interface TryYourPlaylistProps {
  contentGroup: ContentGroup;
  labelIds: number[];
}

function TryYourPlaylist({ contentGroup, labelIds }: TryYourPlaylistProps) {
  const navigation = useNavigation<AppNavigation>();
  const dispatch = useAppDispatch();
  const isFocused = useIsFocused();
  const { displayName } = contentGroup;
  useLayoutEffect(
    () => navigation.setOptions({ headerTitle: displayName }),
    [navigation, displayName],
  );
  /** After the first phrase was played, the user is asked once whether to end the tutorial. */
  const [progress, setProgress] = useState<"trying" | "asked" | "exploring">("trying");
  // A ref, because it must change at once and be seen by callbacks from earlier renders, such as
  // those handed to the popup.
  const isAnswered = useRef(false);

  // Reached from the popup's button and from its onClose, so a second call does nothing.
  const keepExploring = () => {
    if (isAnswered.current) return;
    isAnswered.current = true;
    setProgress("exploring");
    dispatch(closePopup());
    amplitudeLogger.logContinueTryPlaylistTutorial(here);
  };
  // The answer is marked before the popup closes, so that an onClose can't count as exploring
  // further. There is no early return as in keepExploring: the overlay calls this when the answer
  // has long been given.
  const leave = () => {
    isAnswered.current = true;
    dispatch(closePopup());
    amplitudeLogger.logCompletedTryPlaylistTutorial(here);
    showTabs(navigation);
  };
  const onPlayed = () => {
    // A phrase that ends after the user went to another screen must not open a popup there.
    if (!isFocused) return;
    amplitudeLogger.logPlayedPhraseTryTplaylistTutorial(here);
    // Later phrases are still logged, but don't ask again.
    if (progress !== "trying") return;
    setProgress("asked");
    dispatch(
      openPopup({
        padding: false,
        onClose: keepExploring,
        content: <TutorialCompletedPopup onKeepExploring={keepExploring} onLeave={leave} />,
      }),
    );
  };

  return (
    <View style={styles.screen}>
      <ContentGroupPlaylistHoc
        tutorialProps={{ contentGroup, labelIds, onPhraseAudioPlaybackEndedCallback: onPlayed }}
      />
      <StickyOverlay
        placement="bottom"
        text={useAppText("playlistDemo_StickyDescription")}
        buttonText={useAppText("leaveDemo")}
        show={progress === "exploring"}
        minimizable
        onButtonClicked={leave}
      />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
