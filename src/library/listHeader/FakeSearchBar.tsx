import { useEffect, useRef, useState } from "react";
import { type LayoutRectangle, Pressable, StyleSheet, View } from "react-native";
import { takeFocus } from "#/design/overlays/takeFocus";
import { keyboard } from "#/platform/keyboard";
import { SearchBar, type SearchBarProps } from "#/design/inputs/SearchBar";

interface FakeSearchBarProps extends Pick<
  SearchBarProps,
  "placeholder" | "containerStyle" | "fieldStyle" | "slimDesign" | "onFieldLayout"
> {
  onPress: () => void;
  /** The search that it opened has just been closed, so that it takes the focus again. */
  isBack?: boolean;
}

/** Looks like a search field and opens the real one. */
export function FakeSearchBar({
  onPress,
  onFieldLayout,
  isBack = false,
  ...field
}: FakeSearchBarProps) {
  const [place, setPlace] = useState<LayoutRectangle>();
  const button = useRef<View>(null);
  useEffect(() => {
    if (isBack) takeFocus(button.current);
  }, [isBack]);
  return (
    <View>
      <SearchBar
        {...field}
        searchString=""
        onInputChanged={() => {}}
        interactable={false}
        onFieldLayout={(layout) => {
          setPlace(layout);
          onFieldLayout?.(layout);
        }}
      />
      <Pressable
        ref={button}
        role="button"
        aria-label={field.placeholder}
        onPress={() => {
          keyboard.invite();
          onPress();
        }}
        // Exactly over the field, whose shape it has when the mouse or the focus marks it.
        style={[
          styles.cover,
          place && {
            left: place.x,
            top: place.y,
            width: place.width,
            height: place.height,
            borderRadius: place.height / 2,
          },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({ cover: { ...StyleSheet.absoluteFill } });
