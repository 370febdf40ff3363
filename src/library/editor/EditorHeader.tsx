import X from "lucide-react-native/icons/x";
import { Pressable, StyleSheet, View } from "react-native";
import { buttonColorSet, type ButtonColorTheme } from "#/design/buttons/buttonStyles";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { TextButton } from "#/design/buttons/TextButton";
import { HeaderTitle } from "#/design/headers/HeaderTitle";
import { HeaderWrapper } from "#/design/headers/HeaderWrapper";
import { PlainTextInput } from "#/design/inputs/PlainTextInput";
import { TextSizeLimit } from "#/design/text/TextSizeLimit";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import {
  designSystemSizes,
  getHeaderIconSize,
  headerVariables,
  pageColumn,
} from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";
import { ListIcon } from "../ListIcon";
import { playlistNameMaxLength } from "../playlistsSection";

interface EditorHeaderProps {
  name: string;
  image: string;
  onRename: (name: string) => void;
  onImagePress: () => void;
  onClose: () => void;
  onSave: () => void;
}

const { header, button } = colorThemes.playlist;
const white = atomColors.N10White;
const onBlue: ButtonColorTheme = {
  ...button,
  text: {
    ...button.text,
    primary: buttonColorSet([white], [atomColors.N30Platinum], [atomColors.N50Silver]),
  },
};

export function EditorHeader(props: EditorHeaderProps) {
  const { name, image, onRename, onImagePress, onClose, onSave } = props;
  const { isTablet } = useMediaQueries();
  const size = getHeaderIconSize(isTablet, 20);
  const changeIcon = useAppText("changeIcon");
  const { background, icon } = header.iconColor;
  return (
    <HeaderWrapper
      darkHeader
      specialLittleStylingRules={{ backgroundColor: header.backgroundColor }}
    >
      <View style={styles.line}>
        <PressableIcon
          iconWidth={size}
          pressAreaAlignment={PressAreaAlignment.Left}
          accessibilityLabel={useAppText("accessibility_close")}
          onPress={onClose}
        >
          {({ pressed }) => (
            <X
              width={size}
              height={size}
              color={pressed ? header.genericIcons.pressed : header.genericIcons.normal}
            />
          )}
        </PressableIcon>
        <HeaderTitle style={styles.title}>{useAppText("playlists_editPlaylist")}</HeaderTitle>
        <TextSizeLimit value={headerVariables.largestAction}>
          <TextButton
            text={useAppText("save")}
            colorTheme={onBlue}
            disabled={name.length === 0}
            onPress={onSave}
          />
        </TextSizeLimit>
      </View>
      <View style={styles.band}>
        <Pressable
          role="button"
          aria-label={changeIcon}
          onPress={onImagePress}
          style={({ pressed }) => [
            styles.tile,
            { backgroundColor: background.normal },
            pressed && styles.pressed,
          ]}
        >
          <ListIcon image={image} size={24} color={icon.normal} />
        </Pressable>
        <PlainTextInput
          aria-label={useAppText("playlists_playlistName")}
          value={name}
          onChangeText={onRename}
          maxLength={playlistNameMaxLength}
          fontSizeMultiplier={1.3}
          maxFontSizeMultiplier={1.4}
          returnKeyType="done"
          style={styles.name}
        />
      </View>
    </HeaderWrapper>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: "row", alignItems: "center", gap: 12, minHeight: 60 },
  title: { flex: 1, color: white },
  band: {
    ...pageColumn,
    flexDirection: "row",
    alignItems: "center",
    gap: designSystemSizes.layout.spacing,
    paddingBottom: 20,
  },
  tile: {
    width: 48,
    height: 48,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 8,
  },
  pressed: { opacity: 0.8 },
  name: {
    flex: 1,
    minWidth: 0,
    fontWeight: atomTypography.weight.heavy800,
    borderRadius: 8,
    backgroundColor: white,
    paddingHorizontal: 12,
  },
});
