/*
 * Draws one phrase next to a button that puts it into a playlist or takes it out. It holds no
 * state: membership and progress come in as props, and a press is only reported through onPress.
 * The glyph thus changes when the parent passes a new isInPlaylist, not at the press itself.
 */
import CircleCheck from "lucide-react-native/icons/circle-check";
import ListPlus from "lucide-react-native/icons/list-plus";
import { StyleSheet, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { AppTextPrimary } from "#/design/text/AppText";
import type { ColorThemeType } from "#/design/themes/colorThemes";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import type { PhraseTranslation } from "#/services/records";
import { selectTargetGender } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { getGenderedVariant } from "./genderedVariant";
import { phraseStyles } from "./phraseStyles";

interface PhraseListAddToPlaylistItemProps {
  /** In the user's language. */
  label: PhraseTranslation;
  isInPlaylist: boolean;
  /** The phrase is being added or removed. */
  busy?: boolean;
  onPress: () => void;
  specificColorTheme?: `${ColorThemeType}`;
}

/**
 * Used for the button and the glyph alike, so that the two stay the same width.
 */
const ICON_SIZE = 25;

/** A phrase with a switch that adds it to a playlist or removes it. */
export function PhraseListAddToPlaylistItem({
  label,
  isInPlaylist,
  busy = false,
  onPress,
  specificColorTheme,
}: PhraseListAddToPlaylistItemProps) {
  const { icon } = useColorTheme(specificColorTheme).content.iconColor;
  const gender = useAppSelector(selectTargetGender);
  // Both texts are looked up at each render, since a hook mustn't be called conditionally; the
  // label below picks one.
  const remove = useAppText("accessibility_remove");
  const add = useAppText("playlists_addPhraseToPlaylist");
  // The fallback keeps the word "undefined" out of the button's label, which is built from this
  // text.
  const text = getGenderedVariant(label.variants, gender)?.text ?? "";
  // Shows the present state, while the spoken label names the action: a phrase in the playlist has
  // a check mark but is announced with the text for removing.
  const Glyph = isInPlaylist ? CircleCheck : ListPlus;
  return (
    <View style={[phraseStyles.row, phraseStyles.collapsed]}>
      <AppTextPrimary fontSizeMultiplier={1.1} selectable={false} style={styles.text}>
        {text}
      </AppTextPrimary>
      <PressableIcon
        iconWidth={ICON_SIZE}
        pressAreaAlignment={PressAreaAlignment.Right}
        accessibilityLabel={`${isInPlaylist ? remove : add}: ${text}`}
        busy={busy}
        onPress={onPress}
        style={phraseStyles.noHigher}
      >
        {({ pressed }) => (
          <Glyph
            width={ICON_SIZE}
            height={ICON_SIZE}
            color={pressed ? icon.pressed : icon.normal}
          />
        )}
      </PressableIcon>
    </View>
  );
}

const styles = StyleSheet.create({
  text: {
    flex: 1,
    color: theme.text.background,
    marginRight: 2 * designSystemSizes.layout.gutter,
  },
});
