import ListPlus from "lucide-react-native/icons/list-plus";
import { StyleSheet, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";
import { useAppDispatch } from "#/state/storeAccess";
import { openAddToPlaylistBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import type { HighlightedPhrase } from "./areasWithPhrases";

export function NewPhrasesPhraseRow({ phrase }: { phrase: HighlightedPhrase }) {
  const dispatch = useAppDispatch();
  const add = useAppText("playlists_addPhraseToPlaylist");
  return (
    <View style={styles.row}>
      <AppTextSecondary style={styles.text}>{phrase.translation}</AppTextSecondary>
      <PressableIcon
        iconWidth={20}
        pressAreaAlignment={PressAreaAlignment.Right}
        accessibilityLabel={`${add}: ${phrase.translation}`}
        onPress={() => dispatch(openAddToPlaylistBottomSheet({ phraseId: phrase.labelId }))}
      >
        {({ pressed }) => (
          <ListPlus
            width={20}
            height={20}
            strokeWidth={3}
            color={pressed ? atomColors.T100DeepJungle : theme.primary}
          />
        )}
      </PressableIcon>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 60,
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    borderTopWidth: 1,
    borderTopColor: atomColors.N30Platinum,
  },
  text: { flex: 1, paddingVertical: 20 },
});
