/*
 * Switches the top of a screen between its header with title and a search field. The parent owns
 * the open state and the text; this code turns the open state into one progress value from 0 to 1,
 * which drives the heights and the fading together. Title and field lie on top of each other and
 * both stay mounted, so the one not in use is put out of reach. Their natural heights are measured
 * on layout, because the animated frames need numbers to move between.
 */
import { useIsFocused, useRoute } from "@react-navigation/native";
import Search from "lucide-react-native/icons/search";
import { type ReactNode, useEffect, useRef, useState } from "react";
import { type LayoutChangeEvent, StyleSheet, View } from "react-native";
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from "react-native-reanimated";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { GenericHeaderSetting } from "#/design/headers/GenericHeaderSetting";
import { SearchBar } from "#/design/inputs/SearchBar";
import { useFocusAgain } from "#/design/overlays/useFocusAgain";
import { useBackPress } from "#/design/overlays/useBackPress";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { headerVariables, pageColumn } from "#/design/tokens/sizes";
import { keyboard } from "#/platform/keyboard";
import { useAppText } from "#/texts/appText";

interface SearchableTopProps {
  isSearching: boolean;
  /** Undefined if there is nothing to search. */
  onSearchChange?: (isOpen: boolean) => void;
  searchText: string;
  setSearchText: (text: string) => void;
  /** The screen's title. */
  children: ReactNode;
}

/**
 * Fast at first and slow at the end: with the cubic curve, progress is already at 0.875 after 100
 * of the 200 milliseconds.
 */
const opening = { duration: 200, easing: Easing.out(Easing.cubic) };

/** The header and title of a screen, which are replaced by a search field while the user searches. */
export function SearchableTop(props: SearchableTopProps) {
  const { isSearching, onSearchChange, searchText, setSearchText, children } = props;
  const route = useRoute();
  // A screen can stay mounted beneath another one. Without this check its open search would take
  // the back press meant for the screen on top.
  const isFocused = useIsFocused();
  const search = useAppText("search");
  const progress = useSharedValue(0);
  // A new animation starts from the current value, so closing the search halfway through its
  // opening turns around without a jump.
  useEffect(() => {
    progress.set(withTiming(isSearching ? 1 : 0, opening));
  }, [isSearching, progress]);
  useBackPress(() => {
    onSearchChange?.(false);
    // Reports the press as handled, so that it closes the search and not the screen as well.
    return true;
  }, isSearching && isFocused);

  // When the search closes, the button that opened it takes the focus.
  const headerLayer = useRef<View>(null);
  useFocusAgain(headerLayer, !isSearching);

  // The layout handlers sit on the content inside the animated frames and not on the frames.
  // Otherwise the animation would alter the very heights it is based on.
  const header = useMeasuredHeight();
  const title = useMeasuredHeight();
  const field = useMeasuredHeight();
  // The header shrinks by the default height instead of to zero. Measured at 100 with a default of
  // 56, it ends at 44, and at progress 0.875 it is 51 high. The frame clips what no longer fits.
  const headerFrame = useHeight(
    progress,
    header.height,
    header.height - headerVariables.defaultHeight,
  );
  // Both layers are positioned absolutely and add nothing to their frame's height, so it has to be
  // set from the measured values.
  const layers = useHeight(progress, title.height, field.height);
  // The two opacities add up to 1 throughout, which makes this a cross-fade.
  const titleLayer = useAnimatedStyle(() => ({ opacity: 1 - progress.get() }));
  const fieldLayer = useAnimatedStyle(() => ({ opacity: progress.get() }));

  return (
    <View style={styles.top}>
      <Animated.View {...outOfReach(isSearching)} style={[styles.frame, headerFrame]}>
        <View ref={headerLayer} onLayout={header.onLayout}>
          <GenericHeaderSetting
            route={route}
            options={{
              backgroundColor: atomColors.N10White,
              headerRight: onSearchChange
                ? () => (
                    <SearchButton
                      label={search}
                      onPress={() => {
                        // Runs within the press itself, before the parent learns of it. The field
                        // gets its autoFocus only with the render that follows.
                        keyboard.invite();
                        onSearchChange(true);
                      }}
                    />
                  )
                : undefined,
            }}
          />
        </View>
      </Animated.View>
      <Animated.View style={[styles.frame, layers]}>
        <Animated.View
          {...outOfReach(isSearching)}
          onLayout={title.onLayout}
          style={[styles.layer, titleLayer]}
        >
          {children}
        </Animated.View>
        <Animated.View
          {...outOfReach(!isSearching)}
          onLayout={field.onLayout}
          style={[styles.layer, fieldLayer]}
        >
          <SearchBar
            searchString={searchText}
            onInputChanged={setSearchText}
            placeholder={search}
            interactable={isSearching}
            autoFocus={isSearching}
            showCancel={isSearching}
            alwaysShowCancel
            onSearchCancel={() => onSearchChange?.(false)}
            onSearchClear={() => setSearchText("")}
            containerStyle={styles.searchBar}
          />
        </Animated.View>
      </Animated.View>
    </View>
  );
}

/**
 * Takes its label from outside, so the header's options can create it without a hook of their own.
 */
function SearchButton({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <PressableIcon
      iconWidth={24}
      pressAreaAlignment={PressAreaAlignment.Right}
      accessibilityLabel={label}
      onPress={onPress}
    >
      {({ pressed }) => (
        <View style={{ opacity: pressed ? 0.6 : 1 }}>
          <Search width={24} height={24} color={atomColors.N90EerieBlack} />
        </View>
      )}
    </PressableIcon>
  );
}

/**
 * Each call has its own state, so header, title and field are measured independently. The height
 * is 0 until the first layout, which useHeight treats as not yet measured.
 */
function useMeasuredHeight() {
  const [height, setHeight] = useState(0);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height);
  return { height, onLayout };
}

/** Animates the height. Until it has been measured, the content determines it. */
const useHeight = (progress: SharedValue<number>, from: number, to: number) =>
  useAnimatedStyle(() => (from > 0 ? { height: from + (to - from) * progress.get() } : {}));

/** Props that make the hidden layer unreachable. */
const outOfReach = (isHidden: boolean) =>
  isHidden ? { ...hiddenFromScreenreadersProps, pointerEvents: "none" as const } : undefined;

/**
 * The frames must clip, since their content keeps its full height while they shrink.
 */
const styles = StyleSheet.create({
  top: { backgroundColor: atomColors.N10White, zIndex: 1 },
  frame: { overflow: "hidden" },
  layer: { position: "absolute", top: 0, left: 0, right: 0 },
  searchBar: {
    ...pageColumn,
    backgroundColor: "transparent",
    paddingVertical: 0,
    paddingBottom: 12,
  },
});
