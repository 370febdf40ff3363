/*
 * Builds a header from a screen's options: something at the left, the title in the middle and
 * actions at the right, all inside `HeaderWrapper`. The route's key ties it to its screen:
 * `BackButton` uses it to find out whether the screen is the first of its navigator, and
 * `FadingTitle` to read the scroll state that `useHeaderScroll` stores under the same key. Only
 * the title listens to scrolling, so the buttons aren't redrawn with it.
 */
import { useNavigation, type NavigationProp, type ParamListBase } from "@react-navigation/native";
import ChevronLeft from "lucide-react-native/icons/chevron-left";
import { StyleSheet, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { TextSizeLimit } from "#/design/text/TextSizeLimit";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { getHeaderIconSize, headerVariables, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { leaveScreen } from "#/routes/leaveScreen";
import { useAppText } from "#/texts/appText";
import { useTitleOpacity } from "./headerScroll";
import { HeaderTitle } from "./HeaderTitle";
import { HeaderWrapper } from "./HeaderWrapper";
import type { StackHeaderOptions, StackHeaderProps } from "./StackHeaderOptions";

/** The header of most screens: a way back, a title that fades in as the content scrolls, and actions. */
export function GenericHeaderSetting({ options, route }: StackHeaderProps) {
  // `headerLeft` and `headerRight` are called as plain functions, not mounted as components. Hooks
  // used directly in them would count as hooks of this header, so they should return an element
  // that has its own.
  const { headerLeft, headerRight, darkHeader, backgroundColor } = options;
  return (
    <HeaderWrapper darkHeader={darkHeader} specialLittleStylingRules={{ backgroundColor }}>
      <View style={styles.line}>
        {headerLeft ? headerLeft({}) : <BackButton options={options} routeKey={route.key} />}
        <FadingTitle options={options} routeKey={route.key} />
        {headerRight && (
          <TextSizeLimit value={headerVariables.largestAction}>
            <View style={styles.actions}>{headerRight({})}</View>
          </TextSizeLimit>
        )}
      </View>
    </HeaderWrapper>
  );
}

function BackButton({ options, routeKey }: { options: StackHeaderOptions; routeKey: string }) {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { isTablet } = useMediaQueries();
  const label = useAppText("accessibility_goBack");
  // Without a navigation state this is false, and the button is shown.
  const isFirst = navigation.getState()?.routes[0]?.key === routeKey;
  // The first screen of a tab needs no way back; one that its address opened over the tabs does.
  if (isFirst && navigation.getParent() && !options.onBack) return null;

  // A given `actionIcon` is drawn square; the chevron is taller than wide, from base sizes of 20
  // and 24.
  const Icon = options.actionIcon ?? ChevronLeft;
  const width = getHeaderIconSize(isTablet, 20);
  const height = options.actionIcon ? width : getHeaderIconSize(isTablet, 24);
  const isLight = options.darkHeader || options.headerTransparent;
  // `onBack` takes the place of `leaveScreen` entirely, so a screen that sets it has to drop it
  // again once its own steps are used up, or the button never leaves the screen.
  return (
    <PressableIcon
      iconWidth={width}
      pressAreaAlignment={PressAreaAlignment.Left}
      accessibilityLabel={label}
      onPress={options.onBack ?? (() => leaveScreen(navigation))}
    >
      {({ pressed }) => (
        <View style={{ opacity: pressed ? 0.8 : 1 }}>
          <Icon
            width={width}
            height={height}
            color={isLight ? atomColors.N10White : atomColors.N90EerieBlack}
          />
        </View>
      )}
    </PressableIcon>
  );
}

function FadingTitle({ options, routeKey }: { options: StackHeaderOptions; routeKey: string }) {
  const { headerRight, darkHeader, headerTransparent } = options;
  // Runs from 0 to 1. With a fade from 40 to 80, for example, an offset of 50 gives (50 - 40) /
  // (80 - 40) = 0.25.
  const opacity = useTitleOpacity(routeKey, options);
  const isLight = darkHeader || headerTransparent;
  // At exactly 0 the title is still laid out, so it must be kept from screen readers and touches
  // as well. From the first visible step on it can be read and pressed. Without actions, a margin
  // as wide as a press target stands in for them at the right.
  return (
    <View
      {...(opacity === 0 && hiddenFromScreenreadersProps)}
      pointerEvents={opacity === 0 ? "none" : "auto"}
      style={[styles.title, { opacity, marginRight: headerRight ? 0 : MIN_PRESSABLE_SIZE }]}
    >
      <Title options={options} color={isLight ? atomColors.N10White : atomColors.N100Black} />
    </View>
  );
}

function Title({ options, color }: { options: StackHeaderOptions; color: string }) {
  const { headerTitle, headerSubTitle, title = "" } = options;
  // A function gets `title`, or an empty string when there is none. It and any other node replace
  // the whole block, so `headerSubTitle` is drawn only beside a `headerTitle` that is a string. An
  // empty string leaves out the title but keeps the subtitle.
  if (typeof headerTitle === "function") return headerTitle({ children: title });
  if (typeof headerTitle !== "string") return headerTitle ?? null;
  return (
    <>
      {headerTitle !== "" && <HeaderTitle style={{ color }}>{headerTitle}</HeaderTitle>}
      {headerSubTitle !== undefined && (
        <AppTextBoldSecondary fontSizeMultiplier={0.8} style={styles.subTitle}>
          {headerSubTitle}
        </AppTextBoldSecondary>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  line: {
    // A long action in large letters takes a second line.
    minHeight: headerVariables.defaultHeight,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
  },
  title: { flex: 1, paddingHorizontal: 4 },
  actions: { flexShrink: 1 },
  subTitle: { textAlign: "center", textTransform: "uppercase", color: theme.text.pale },
});
