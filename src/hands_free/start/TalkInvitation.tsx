import { StyleSheet, View } from "react-native";
import { TalkPicture } from "#/design/pictures/TalkPicture";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { selectTextScaleMultiplier } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";

/** The picture shown before a conversation. Small screens leave it out, so that the button below stays in view. */
export function TalkInvitation() {
  const textScale = useAppSelector(selectTextScaleMultiplier);
  const hasRoom = useMediaQueries().height > 560 + 120 * textScale;
  return <View style={styles.room}>{hasRoom ? <TalkPicture /> : null}</View>;
}

const styles = StyleSheet.create({
  room: { flexGrow: 1, alignItems: "center", justifyContent: "center" },
});
