import Star from "lucide-react-native/icons/star";
import { type ReactNode, useEffect } from "react";
import {
  type LayoutRectangle,
  Pressable,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { ColorThemeType } from "#/design/themes/colorThemes";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { atomColors } from "#/design/tokens/atomColors";
import { ListIcon } from "../ListIcon";
import { getIconSize } from "./iconSize";

interface AreaOrPlaylistButtonProps {
  onPress?: () => void;
  onLongPress?: () => void;
  /** A built-in picture's name or an address. */
  name?: string;
  text: string;
  style?: StyleProp<ViewStyle>;
  /** Replaces the picture. */
  children?: ReactNode;
  deactivated?: boolean;
  /** In the playlists' colours instead of the areas'. */
  secondary?: boolean;
  small?: boolean;
  selected?: boolean;
  numberOfLines?: number;
  getItemLayout?: (frame: LayoutRectangle) => void;
  greyIcon?: boolean;
  starred?: boolean;
  disabled?: boolean;
  /** Doesn't shrink when it is pressed. */
  isSorting?: boolean;
}

/** A list as a coloured tile with its name below. */
function AreaOrPlaylistButton(props: AreaOrPlaylistButtonProps) {
  const { text, small = false, selected = false, disabled = false, isSorting, onPress } = props;
  const { width } = useMediaQueries();
  const isGrey = disabled || props.greyIcon === true;
  const size = getIconSize(width, small);
  return (
    <Pressable
      role="button"
      aria-label={text}
      aria-selected={selected || undefined}
      disabled={disabled}
      onPress={onPress}
      onLongPress={props.onLongPress}
      onLayout={({ nativeEvent }) => props.getItemLayout?.(nativeEvent.layout)}
      style={[styles.button, { width: size + 20 }, props.style]}
    >
      {({ pressed }) => (
        <>
          <Tile
            {...props}
            size={size}
            isGrey={isGrey}
            scale={pressed && !isSorting ? 0.94 : 1}
            selected={selected}
          />
          <AppTextSecondary
            fontSizeMultiplier={small ? 0.7 : 0.9}
            maxFontSizeMultiplier={width > 700 ? 2 : 1.5}
            numberOfLines={props.numberOfLines}
            style={[styles.label, { maxWidth: size + 20 }, isGrey && styles.greyLabel]}
          >
            {text}
          </AppTextSecondary>
        </>
      )}
    </Pressable>
  );
}

interface TileProps extends AreaOrPlaylistButtonProps {
  size: number;
  isGrey: boolean;
  scale: number;
}

function Tile({ size, isGrey, scale, selected, name, children, ...props }: TileProps) {
  const { dashboardButton } = useColorTheme(
    props.secondary ? ColorThemeType.playlist : ColorThemeType.area,
  );
  const growth = useSharedValue(selected ? 1.15 : 1);
  useEffect(() => {
    growth.set(withTiming(selected ? 1.15 : 1, { duration: 150 }));
  }, [growth, selected]);
  const side = useAnimatedStyle(() => ({
    width: size * growth.get(),
    height: size * growth.get(),
  }));
  const opacity = isGrey ? 0.3 : props.deactivated ? 0.5 : 1;
  const backgroundColor = isGrey ? atomColors.N60SpanishGray : dashboardButton.backgroundColor;
  return (
    <Animated.View style={[styles.tile, side]}>
      <View style={[styles.face, { opacity, backgroundColor, transform: [{ scale }] }]}>
        {children ?? (
          <ListIcon
            image={name}
            size={size / 2}
            color={isGrey ? atomColors.N10White : dashboardButton.icon}
          />
        )}
        {props.starred ? (
          <Star
            width={12}
            height={12}
            color={atomColors.Y40YellowCrayola}
            fill={atomColors.Y40YellowCrayola}
            style={styles.star}
          />
        ) : null}
      </View>
    </Animated.View>
  );
}

type ThemedButtonProps = Omit<AreaOrPlaylistButtonProps, "name" | "secondary" | "children"> & {
  imageUrl?: string;
};

export function AreaButton({ imageUrl, ...props }: Omit<ThemedButtonProps, "greyIcon">) {
  return <AreaOrPlaylistButton {...props} name={imageUrl} />;
}

export function PlaylistButton({ imageUrl, ...props }: ThemedButtonProps) {
  return <AreaOrPlaylistButton {...props} name={imageUrl} secondary />;
}

const styles = StyleSheet.create({
  button: { alignItems: "center", borderRadius: 12 },
  tile: { alignItems: "stretch" },
  face: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 10,
    overflow: "hidden",
  },
  star: { position: "absolute", top: 4, right: 4 },
  label: { marginTop: 5, textAlign: "center" },
  greyLabel: { opacity: 0.7 },
});
