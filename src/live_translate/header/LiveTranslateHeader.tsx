/*
 * Draws the header of the live-translate screens and chooses its buttons by the route's name. The
 * first screen gets the side menu button and the logging indicator, the input screen a cross, and
 * other screens a button that finishes them. The settings button stands at the end, except on the
 * input screen or where the user may not use live translate. Finishing keeps a fixed order: the
 * screen's `onBeforeDonePress`, then the rating prompt, then a navigation whose target is worked
 * out from the route's params.
 */
import { useNavigation } from "@react-navigation/native";
import Settings from "lucide-react-native/icons/settings";
import { type ReactNode, useState } from "react";
import { Keyboard, StyleSheet, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { TextButton } from "#/design/buttons/TextButton";
import { CrossButton } from "#/design/headers/CrossButton";
import { HeaderTitle } from "#/design/headers/HeaderTitle";
import { HeaderWrapper } from "#/design/headers/HeaderWrapper";
import type { StackHeaderProps } from "#/design/headers/StackHeaderOptions";
import { TextSizeLimit } from "#/design/text/TextSizeLimit";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize, headerVariables } from "#/design/tokens/sizes";
import { useDashboardSideMenu } from "#/library/DashboardSideMenuContext";
import { SessionLoggingIndicator } from "#/library/SessionLoggingIndicator";
import { SideMenuButton } from "#/library/SideMenuButton";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation, DoneTarget, HandsFreeRouteParams } from "#/routes/params";
import { GlobalRoutes, Routes, Tabs } from "#/routes/routes";
import { AppRater } from "#/services/storeReview";
import { selectTextScaleMultiplier } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { useAppText } from "#/texts/appText";
import { resetToDoneRouteIndex } from "../cycles/cycleRoutes";
import { selectIsAllowedToUseLiveTranslate, selectTurns } from "../liveTranslateSection";
import { isSameExchange } from "../cycles/cycleIds";

/** The header of all live-translate screens. */
export function LiveTranslateHeader(props: StackHeaderProps) {
  const { name } = props.route;
  const { isTablet, width } = useMediaQueries();
  const isFirst = name === Routes.LiveTranslate;
  const isInput = name === GlobalRoutes.LiveTranslateInput;
  const { headerTitle } = props.options;
  const done = useAppText("done");
  // Estimates the room needed at 10 points a letter. The label of the done button counts twice,
  // because a centred title leaves as much space at its end as the button takes at its start. With
  // "Done" and a title of 32 letters that is 2 * 4 + 32 = 40 letters, so the header is tight below
  // a width of 400. A title that isn't a string counts as 0, which leaves the text scale to
  // decide.
  const letters = typeof headerTitle === "string" ? 2 * done.length + headerTitle.length : 0;
  // Large text and long words need the space that otherwise centres the title.
  const isTight = useAppSelector(selectTextScaleMultiplier) > 1.3 || 10 * letters > width;
  return (
    <HeaderWrapper>
      <View style={styles.line}>
        <View style={[styles.start, isTablet && styles.tablet, isTight && styles.whole]}>
          {isInput ? <CloseInput /> : isFirst ? <FirstScreenButtons /> : <DoneButton {...props} />}
        </View>
        {!isFirst && typeof headerTitle === "string" ? (
          <HeaderTitle style={styles.title}>{headerTitle}</HeaderTitle>
        ) : null}
        {isFirst && typeof headerTitle === "function" ? (
          <View style={styles.middle}>{headerTitle({ children: "" })}</View>
        ) : null}
        <View style={[styles.end, isTight && styles.whole]}>
          {isInput ? null : <SettingsButton />}
        </View>
      </View>
    </HeaderWrapper>
  );
}

function FirstScreenButtons(): ReactNode {
  const { openMenu } = useDashboardSideMenu();
  return (
    <>
      <SideMenuButton onPress={openMenu} />
      <SessionLoggingIndicator />
    </>
  );
}

function CloseInput() {
  const navigation = useNavigation<AppNavigation>();
  const label = useAppText("accessibility_goBack");
  return (
    <CrossButton
      accessibilityLabel={label}
      onPress={() => {
        // The keyboard belongs to the input field, so it is put away before the screen goes.
        Keyboard.dismiss();
        leaveScreen(navigation, { screen: Tabs.LiveTranslate });
      }}
    />
  );
}

function SettingsButton() {
  const navigation = useNavigation<AppNavigation>();
  const { isTablet } = useMediaQueries();
  // The side menu is called "Settings" too.
  const label = `${useAppText("liveTranslate")}: ${useAppText("accessibility_settings")}`;
  // Stands below the hooks for the label and the sizes, because React needs the same hooks in the
  // same order on each render.
  if (!useAppSelector(selectIsAllowedToUseLiveTranslate)) return null;
  const size = getHeaderIconSize(isTablet, 22);
  return (
    <PressableIcon
      iconWidth={size}
      pressAreaAlignment={PressAreaAlignment.Right}
      accessibilityLabel={label}
      onPress={() => navigation.navigate(GlobalRoutes.LiveTranslateSettings)}
    >
      {({ pressed }) => (
        <Settings
          width={size}
          height={size}
          color={pressed ? atomColors.N60SpanishGray : atomColors.N80Jet}
        />
      )}
    </PressableIcon>
  );
}

function DoneButton({ options, route }: StackHeaderProps) {
  const navigation = useNavigation<AppNavigation>();
  const label = useAppText("done");
  const [isLeaving, setIsLeaving] = useState(false);
  // The button is disabled while `onBeforeDonePress` runs, so a second press can't finish the
  // conversation twice. A rejected promise is swallowed and the steps after it still run.
  const finish = async () => {
    setIsLeaving(true);
    // Leaves the screen even if the conversation can't be ended properly.
    await options.onBeforeDonePress?.().catch(() => undefined);
    setIsLeaving(false);
    const params = (route as { params?: HandsFreeRouteParams }).params ?? {};
    // The turns are read from the store at this moment, not through a selector, so that changes
    // made during the wait above count too. One heard turn of this exchange is enough, and the
    // flag in the params spares the search.
    const hasHeard =
      params.hasPlayedTranslationForReviewPrompt ||
      selectTurns(getStore().getState()).some(
        ({ id, isHeard }) => isHeard && isSameExchange(id, params.cycleId),
      );
    if (hasHeard) AppRater.scheduleAutomaticPrompt();
    resetToDoneRouteIndex(navigation, getDoneTarget(route.name, params));
  };
  return (
    <TextSizeLimit value={headerVariables.largestAction}>
      <TextButton text={label} disabled={isLeaving} onPress={finish} />
    </TextSizeLimit>
  );
}

/** A hands-free conversation returns to the tab, with hands-free still selected. */
function getDoneTarget(name: string, params: HandsFreeRouteParams): DoneTarget {
  // Params of other screens are passed on as they are. A hands-free conversation keeps a
  // `doneRoute` only if it names a third route, or the live-translate route together with
  // `doneRouteParams`. If it is missing, names the conversation itself, or names the
  // live-translate route without params, the target below replaces it.
  const { doneRoute, doneRouteParams, doneTab, recognizerMode } = params;
  const isConversation = name === Routes.LiveTranslateHandsFreeOutput;
  // The page's address doesn't hold `doneRouteParams`, so they are missing after a reload.
  const isUsual = doneRoute === Routes.LiveTranslate && !doneRouteParams;
  if (!isConversation || (doneRoute && doneRoute !== name && !isUsual))
    return { doneRoute, doneRouteParams, doneTab };
  // `recognizerMode` travels back under another name, so the tab can restore the choice.
  return {
    doneRoute: Routes.LiveTranslate,
    doneRouteParams: { handsFreeRecognizerMode: recognizerMode, selectedMode: "handsFree" },
    doneTab: Tabs.LiveTranslate,
  };
}

/**
 * `start` and `end` grow equally, which keeps the title between them centred. `whole` comes later
 * in their style arrays and shrinks both to their content, giving the title the rest.
 */
const styles = StyleSheet.create({
  line: {
    minHeight: headerVariables.defaultHeight,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
  },
  start: { flex: 1, flexDirection: "row", alignItems: "center" },
  tablet: { gap: 8 },
  title: { flexShrink: 1, marginHorizontal: 8 },
  middle: { flex: 3, maxWidth: 480 },
  whole: { flexGrow: 0, flexShrink: 0, flexBasis: "auto" },
  end: { flex: 1, alignItems: "flex-end" },
});
