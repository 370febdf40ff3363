/*
 * Draws the rows from which sheets build their playlist lists: one for an existing playlist and
 * one that leads to creating a new one. Both pass their content to a shared Row, which owns the
 * press handling, the accessibility attributes, the height and the background. Content that must
 * react to a press is passed as a function and receives the pressed state from Row.
 */
import ChevronRight from "lucide-react-native/icons/chevron-right";
import Plus from "lucide-react-native/icons/plus";
import type { ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { insideRing } from "#/design/buttons/insideRing";
import type { ImageName } from "#/design/images/imageNames";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { useAppText } from "#/texts/appText";
import { ListIcon } from "../ListIcon";
import { LARGEST_TEXT, SUBTITLE_SIZE, usePlaylistListItemHeight } from "./playlistListItemHeight";

const { dashboardButton, content } = colorThemes.playlist;
/**
 * Used when the image is undefined and also when it is an empty string, since the fallback is
 * chosen with "||".
 */
const withoutPicture: ImageName = "CLINIC_PLAYLIST";

interface PlaylistListItemProps {
  /** A built-in picture's name or an address. */
  image?: string;
  name: string;
  subTitle?: string;
  onClick?: () => void;
  disabled?: boolean;
  isSelected?: boolean;
  /**
   * An ordinary flag for the chevron at the row's end, not a hook, despite its prefix.
   */
  useArrowIcon?: boolean;
}

/** A playlist in the lists of sheets. */
export function PlaylistListItem(props: PlaylistListItemProps) {
  const { image, name, subTitle, disabled = false, isSelected = false } = props;
  // The row is announced as one button, so its label has to carry both texts: "Greetings" with the
  // subtitle "Your playlists" becomes "Greetings, Your playlists". Without a subtitle the name
  // stands alone, with no trailing comma. The picture tile is hidden from screen readers because
  // it would add nothing to that label.
  return (
    <Row
      label={subTitle ? `${name}, ${subTitle}` : name}
      disabled={disabled}
      isSelected={isSelected}
      onPress={props.onClick}
    >
      <View
        {...hiddenFromScreenreadersProps}
        style={[
          styles.tile,
          {
            backgroundColor: disabled ? atomColors.N40LightGray : dashboardButton.backgroundColor,
          },
        ]}
      >
        <ListIcon
          image={image || withoutPicture}
          size={36}
          color={disabled ? atomColors.N10White : dashboardButton.icon}
        />
      </View>
      <View style={styles.texts}>
        <AppTextBoldSecondary
          numberOfLines={3}
          maxFontSizeMultiplier={LARGEST_TEXT}
          style={isSelected && { color: content.backgroundColor.dark }}
        >
          {name}
        </AppTextBoldSecondary>
        {subTitle ? (
          <AppTextSecondary
            numberOfLines={1}
            fontSizeMultiplier={SUBTITLE_SIZE}
            maxFontSizeMultiplier={LARGEST_TEXT}
            style={styles.subTitle}
          >
            {subTitle}
          </AppTextSecondary>
        ) : null}
      </View>
      {props.useArrowIcon ? (
        <ChevronRight width={16} height={16} color={atomColors.N60SpanishGray} />
      ) : null}
    </Row>
  );
}

/** Stands before the playlists and leads to a new one. */
export function CreateNewPlaylistListItem({ onPress }: { onPress: () => void }) {
  const label = useAppText("createPlaylist");
  // The content is a function because both the plus sign and the text change color during a press,
  // and only Row knows when that is.
  return (
    <Row label={label} onPress={onPress}>
      {(pressed) => {
        // The theme's pressed color is renamed so that it does not hide the function's own
        // argument, which says whether the row is pressed.
        const { normal, pressed: darker } = content.iconColor.icon;
        return (
          <>
            <View style={[styles.tile, { backgroundColor: content.backgroundColor.bright }]}>
              <Plus width={28} height={28} color={pressed ? darker : normal} />
            </View>
            <AppTextBoldSecondary
              numberOfLines={2}
              maxFontSizeMultiplier={LARGEST_TEXT}
              style={[styles.texts, pressed && { color: theme.text.pale }]}
            >
              {label}
            </AppTextBoldSecondary>
          </>
        );
      }}
    </Row>
  );
}

interface RowProps {
  label: string;
  /**
   * Either fixed content or a function that is called with the pressed state on each render of the
   * pressable.
   */
  children: ReactNode | ((isPressed: boolean) => ReactNode);
  onPress?: () => void;
  disabled?: boolean;
  isSelected?: boolean;
}

/**
 * The common frame of both rows. Callers supply the label separately because the content may be a
 * function or contain parts hidden from screen readers.
 */
function Row({ label, children, onPress, disabled = false, isSelected = false }: RowProps) {
  // The height is set rather than left to the content. PlaylistPickerBottomSheet uses the same
  // hook to compute row offsets, so a row that grew with its text would make the list scroll to
  // the wrong place.
  const height = usePlaylistListItemHeight();
  // The two aria attributes are left out rather than set to false when they do not apply. In the
  // style list later entries win, so a selected row shows the pressed background while it is held
  // down and its selection color again afterwards.
  return (
    <Pressable
      {...insideRing}
      role="button"
      aria-label={label}
      aria-disabled={disabled || undefined}
      {...(isSelected ? { "aria-current": true } : null)}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        { height },
        isSelected && { backgroundColor: content.backgroundColor.brightest },
        pressed && styles.pressed,
      ]}
    >
      {({ pressed }) => (typeof children === "function" ? children(pressed) : children)}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    gap: designSystemSizes.layout.iconLabelSpacing,
    paddingHorizontal: designSystemSizes.layout.insetGutter,
  },
  pressed: { backgroundColor: atomColors.N20Cultured },
  tile: {
    width: 60,
    height: 60,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 12,
  },
  texts: { flex: 1 },
  subTitle: { color: theme.text.pale },
});
