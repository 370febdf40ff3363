import { Pressable, StyleSheet, View } from "react-native";
import { SearchBar, type SearchBarProps } from "#/design/inputs/SearchBar";

export interface FakeSearchBarProps extends Pick<
  SearchBarProps,
  "placeholder" | "containerStyle" | "fieldStyle" | "slimDesign" | "onFieldLayout"
> {
  onPress: () => void;
}

/** Looks like a search field and opens the real one. */
export function FakeSearchBar({ onPress, ...field }: FakeSearchBarProps) {
  return (
    <View>
      <SearchBar {...field} searchString="" onInputChanged={() => {}} interactable={false} />
      <Pressable
        role="button"
        aria-label={field.placeholder}
        onPress={onPress}
        style={styles.cover}
      />
    </View>
  );
}

const styles = StyleSheet.create({ cover: { ...StyleSheet.absoluteFill, borderRadius: 28 } });
