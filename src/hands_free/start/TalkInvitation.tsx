import { StyleSheet, View } from "react-native";
import { TalkPicture } from "#/design/pictures/TalkPicture";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { selectTextScaleMultiplier } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";

/** Fills the room of a conversation that hasn't begun. Where that is small, the button below must stay in view. */
export function TalkInvitation() {
  const textScale = useAppSelector(selectTextScaleMultiplier);
  const hasRoom = useMediaQueries().height > 560 + 120 * textScale;
  return <View style={styles.room}>{hasRoom ? <TalkPicture /> : null}</View>;
}

const styles = StyleSheet.create({
  room: { flexGrow: 1, alignItems: "center", justifyContent: "center" },
});
