/*
 * Asks who will own a new playlist and hands the answer to onSelect. It keeps no selection itself:
 * the parent stores the answer and decides what to show next, as the copy sheet does when it moves
 * on to the name form.
 */
import { StyleSheet, View } from "react-native";
import { DetailedMenuItem } from "#/design/cards/DetailedMenuItem";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";
import { useClinicByline } from "./useClinicByline";

/** The owner of a new playlist. */
export enum PlaylistDestination {
  personal = "personal",
  clinic = "clinic",
}

export function PlaylistDestinationPicker({
  onSelect,
}: {
  onSelect: (destination: PlaylistDestination) => void;
}) {
  const { isTablet } = useMediaQueries();
  // Without "as const" the color theme would widen to string and no longer fit a prop that takes
  // only certain names.
  const look = {
    boldText: false,
    chevronColorTheme: "blue",
    chevronSize: isTablet ? 20 : 16,
  } as const;
  // Two hooks are called inside this markup, so neither row may be put behind a condition without
  // first moving its hook above the return.
  return (
    <View>
      <DetailedMenuItem
        {...look}
        text={useAppText("playlists_yourPlaylists")}
        onPressed={() => onSelect(PlaylistDestination.personal)}
        testID="playlist-destination-personal"
      />
      <View style={styles.divider} />
      <DetailedMenuItem
        {...look}
        text={useClinicByline()}
        onPressed={() => onSelect(PlaylistDestination.clinic)}
        testID="playlist-destination-clinic"
      />
    </View>
  );
}

const styles = StyleSheet.create({
  divider: {
    height: 1,
    marginHorizontal: designSystemSizes.layout.gutter,
    backgroundColor: atomColors.N30Platinum,
  },
});
