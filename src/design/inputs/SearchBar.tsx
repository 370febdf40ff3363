/*
 * Draws a search field with a clear button and, if the owner wants it, a way to cancel: a chevron
 * inside the field or a word beside it. The owner holds the text. The bar keeps the focus and,
 * separately, whether a search is under way, so that cancel stays on offer when a field with text
 * loses the focus. Focusing starts a search; cancelling, emptying the text or leaving the field
 * empty ends it. The keyboard is prepared before the focus moves, and blur takes that back.
 */
import ChevronLeft from "lucide-react-native/icons/chevron-left";
import CircleX from "lucide-react-native/icons/circle-x";
import Search from "lucide-react-native/icons/search";
import { useEffect, useRef, useState, type RefObject } from "react";
import {
  PixelRatio,
  Platform,
  Pressable,
  StyleSheet,
  View,
  type LayoutRectangle,
  type StyleProp,
  type TextInput,
  type ViewStyle,
} from "react-native";
import type { ButtonColorTheme } from "#/design/buttons/buttonStyles";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { TextButton } from "#/design/buttons/TextButton";
import { useKeyboardPreparation } from "#/design/tabbar/useKeyboardPreparation";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { target } from "#/platform/target";
import { useAppText } from "#/texts/appText";
import { PlainTextInput } from "./PlainTextInput";

export interface SearchBarProps {
  searchString: string;
  onInputChanged: (text: string) => void;
  /**
   * Has to empty `searchString` itself, as the clear button only reports the press.
   */
  onSearchClear?: () => void;
  /** Without it no cancel control ever shows. */
  onSearchCancel?: () => void;
  showCancel?: boolean;
  /**
   * Offers cancel before the first focus too, but `showCancel` and `onSearchCancel` are still
   * needed.
   */
  alwaysShowCancel?: boolean;
  cancelTextButtonColorTheme?: ButtonColorTheme;
  placeholder?: string;
  focusedPlaceholder?: string;
  onFocus?: () => void;
  /** Only comes when the field is left empty. */
  onBlur?: () => void;
  textInputRef?: RefObject<TextInput | null>;
  autoFocus?: boolean;
  slimDesign?: boolean;
  /** False makes it a picture of a search field, which its owner covers with a pressable. */
  interactable?: boolean;
  /**
   * Has no effect on iOS, where only a lack of room brings the chevron.
   */
  showLeftChevron?: boolean;
  onFieldLayout?: (layout: LayoutRectangle) => void;
  containerStyle?: StyleProp<ViewStyle>;
  fieldStyle?: StyleProp<ViewStyle>;
  testID?: string;
}

const isAndroid = target === "android";
/** A hint can't go on in a second line. */
const LARGEST_HINT = 1.6;

export function SearchBar({
  searchString,
  onInputChanged,
  onSearchClear,
  onSearchCancel,
  showCancel = false,
  alwaysShowCancel = false,
  cancelTextButtonColorTheme,
  placeholder,
  focusedPlaceholder = placeholder,
  onFocus,
  onBlur,
  textInputRef,
  autoFocus = false,
  slimDesign = false,
  interactable = true,
  showLeftChevron = isAndroid,
  onFieldLayout,
  containerStyle,
  fieldStyle,
  testID,
}: SearchBarProps) {
  // Not the same as `focused`: it outlasts a blur that leaves text in the field.
  const [cancelActive, setCancelActive] = useState(false);
  const [focused, setFocused] = useState(false);
  // A starting value until the first layout reports the real height.
  const [fieldHeight, setFieldHeight] = useState(100);
  const [previousText, setPreviousText] = useState(searchString);
  const ownRef = useRef<TextInput>(null);
  const input = textInputRef ?? ownRef;
  const { isTablet, width } = useMediaQueries();
  const textSize = atomTypography.sizeMultipliers.textInput;
  const { lineHeight, textScaleMultiplier } = useScaledFontSize(textSize);
  // Used only while the field is empty; typed text takes its size from `PlainTextInput`.
  const { fontSize: hintSize } = useScaledFontSize(textSize, LARGEST_HINT);
  const { prepareForKeyboard, cancelKeyboardPreparation } = useKeyboardPreparation();
  const cancelText = useAppText("cancel");
  const clearLabel = useAppText("accessibility_clearInput");

  // State set during a render makes React render again before anything is drawn, so cancel doesn't
  // linger for a frame after the text is emptied, as it could with an effect. Storing the new text
  // first ends the repetition, because the two are equal the next time. The search ends here even
  // if the field keeps the focus, and starts again with the next focus event.
  if (previousText !== searchString) {
    setPreviousText(searchString);
    if (!searchString && !alwaysShowCancel) setCancelActive(false);
  }

  const iconSize = isTablet ? 24 : 20;
  const controlHeight = MIN_PRESSABLE_SIZE * (isTablet ? 1.2 : 1);
  const paddingVertical = slimDesign ? 7 : 10;
  const cancelOffered = showCancel && !!onSearchCancel && (cancelActive || alwaysShowCancel);
  // Beside a word in large letters no room would be left to type in.
  const isTight = width / textScaleMultiplier < 240;
  // A tight bar gets the chevron on every platform, iOS included. At a width of 360 that begins
  // just above a text scale of 1.5, since 360 / 1.5 = 240 isn't below 240.
  const chevronAllowed = isTight || (showLeftChevron && target !== "ios");
  // The font scale is capped at 2, like the input's own `maxFontSizeMultiplier`. With a line of
  // 20, a scale of 1.5 and a padding of 10 this gives 30 + 20 = 50; at a scale of 1 the sum is 40
  // and 48 applies. Elsewhere the input stretches instead.
  const inputHeight =
    Platform.OS === "android"
      ? Math.max(
          48,
          Math.ceil(lineHeight * Math.min(PixelRatio.getFontScale(), 2)) + 2 * paddingVertical,
        )
      : undefined;

  // A bar that isn't interactable stops here, which also holds back `autoFocus`.
  const focusInput = () => {
    if (!interactable) return;
    prepareForKeyboard();
    input.current?.focus();
  };
  // Leaves both the text and the focus as they are; changing them is up to `onSearchCancel`.
  const cancel = () => {
    setCancelActive(false);
    onSearchCancel?.();
  };

  // Gives the `autoFocus` effect the current function without making it a dependency, which would
  // fetch the focus back after later renders. Effects run in the order they are written, so the
  // ref is up to date when the next one reads it.
  const latestFocusInput = useRef(focusInput);
  useEffect(() => {
    latestFocusInput.current = focusInput;
  });
  useEffect(() => {
    if (autoFocus && !input.current?.isFocused()) latestFocusInput.current();
  }, [autoFocus, input]);
  // Takes back a preparation that may still be pending when the bar turns into a picture.
  useEffect(() => {
    if (!interactable) cancelKeyboardPreparation();
  }, [interactable, cancelKeyboardPreparation]);

  // The pressable around the input makes the icon and the padding focus the field as well. It is
  // kept out of the tab order and away from screen readers, so that they meet the input and not a
  // second control around it.
  return (
    <View style={[styles.row, { paddingVertical: slimDesign ? 14 : 16 }, containerStyle]}>
      <Pressable
        accessible={false}
        focusable={false}
        tabIndex={-1}
        onPress={focusInput}
        onLayout={({ nativeEvent: { layout } }) => {
          // Sets the corner radius, so the ends stay round when large text makes the field higher:
          // a height of 44 gives 44 / 2 - 2 = 20.
          setFieldHeight(layout.height);
          onFieldLayout?.(layout);
        }}
        style={[
          styles.field,
          { borderRadius: fieldHeight / 2 - 2 },
          focused && styles.focusedField,
          fieldStyle,
        ]}
      >
        <View
          style={[
            styles.leftSlot,
            {
              height: controlHeight,
              // Room for the chevron from the start, so that the text stays where it is.
              width: chevronAllowed && onSearchCancel ? controlHeight / 2 + iconSize / 2 : iconSize,
            },
          ]}
        >
          {cancelOffered && chevronAllowed ? (
            <PressableIcon
              iconWidth={iconSize}
              pressAreaSize={controlHeight}
              pressAreaAlignment={PressAreaAlignment.Left}
              accessibilityLabel={cancelText}
              onPress={cancel}
            >
              {({ pressed }) => (
                <ChevronLeft
                  width={iconSize}
                  height={iconSize}
                  color={pressed ? atomColors.N60SpanishGray : atomColors.N80Jet}
                />
              )}
            </PressableIcon>
          ) : (
            <View {...hiddenFromScreenreadersProps}>
              <Search width={iconSize} height={iconSize} color={atomColors.N60SpanishGray} />
            </View>
          )}
        </View>
        <PlainTextInput
          role="searchbox"
          aria-label={placeholder}
          accessibilityLabel={placeholder}
          {...(interactable ? null : hiddenFromScreenreadersProps)}
          {...(interactable
            ? null
            : { focusable: false, tabIndex: -1, pointerEvents: "none" as const })}
          testID={testID}
          textInputRef={input}
          value={searchString}
          placeholder={focused ? focusedPlaceholder : placeholder}
          placeholderTextColor={theme.text.pale}
          editable={interactable}
          returnKeyType="search"
          autoCorrect={false}
          maxFontSizeMultiplier={2}
          underlineColorAndroid="transparent"
          onPressIn={() => {
            // The press begins before the focus arrives, which gives the preparation a head start.
            // `onFocus` repeats it for a focus that came without a press.
            if (interactable) prepareForKeyboard();
          }}
          onChangeText={onInputChanged}
          // The key that closes things elsewhere doesn't get out of a field by itself.
          onKeyPress={({ nativeEvent }) => {
            // Tied to `cancelOffered`, so the key does nothing where no cancel control shows.
            if (nativeEvent.key === "Escape" && cancelOffered) cancel();
          }}
          onFocus={() => {
            if (interactable) prepareForKeyboard();
            setFocused(true);
            onFocus?.();
            setCancelActive(true);
          }}
          onBlur={() => {
            cancelKeyboardPreparation();
            setFocused(false);
            // With text left, the search goes on: cancel stays and the owner isn't told. After
            // typing "Zahn" and leaving, both buttons remain.
            if (searchString) return;
            onBlur?.();
            setCancelActive(false);
          }}
          textAlignVertical="center"
          style={[
            styles.input,
            { paddingVertical, paddingHorizontal: isTablet ? 6 : 4 },
            inputHeight ? { height: inputHeight } : styles.fullHeight,
            !searchString && { fontSize: hintSize },
          ]}
        />
        {searchString ? (
          <View
            style={[styles.clearSlot, { height: controlHeight, width: controlHeight / 2 + 12 }]}
          >
            <PressableIcon
              iconWidth={24}
              pressAreaSize={controlHeight}
              pressAreaAlignment={PressAreaAlignment.Right}
              accessibilityLabel={clearLabel}
              onPress={() => {
                // Pressing the button can take the focus out of the field, so it goes back before
                // the owner is asked to empty the text. A field that still has it isn't focused a
                // second time.
                if (!input.current?.isFocused()) focusInput();
                onSearchClear?.();
              }}
            >
              {({ pressed }) => (
                <CircleX
                  width={20}
                  height={20}
                  color={pressed ? atomColors.N60SpanishGray : atomColors.N70DavysGray}
                />
              )}
            </PressableIcon>
          </View>
        ) : null}
      </Pressable>
      {cancelOffered && !chevronAllowed ? (
        <TextButton
          text={cancelText}
          accessibilityLabel={cancelText}
          colorTheme={cancelTextButtonColorTheme}
          onPress={cancel}
          pressableStyle={styles.cancel}
        />
      ) : null}
    </View>
  );
}

/**
 * The focus ring is an inset shadow, so it takes no room and the text doesn't move. `minWidth: 0`
 * lets the input shrink below its natural width in the browser, which leaves the clear button its
 * place.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    backgroundColor: atomColors.N10White,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  field: {
    flex: 1,
    flexDirection: "row",
    alignItems: "center",
    backgroundColor: atomColors.N30Platinum,
    paddingHorizontal: 16,
    cursor: "auto",
  },
  focusedField: { boxShadow: `inset 0 0 0 2px ${theme.primary}` },
  leftSlot: { justifyContent: "center" },
  input: { flex: 1, minWidth: 0, marginHorizontal: 4, color: theme.text.background },
  fullHeight: { alignSelf: "stretch" },
  clearSlot: { alignItems: "flex-end", justifyContent: "center" },
  cancel: { paddingLeft: 8 },
});
