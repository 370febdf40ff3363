import ChevronLeft from "lucide-react-native/icons/chevron-left";
import { type ReactNode, useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useAppDispatch } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { setAppFinishedLoading } from "#/state/uiSection";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { SubScreenHeaderText } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, getHeaderIconSize, headerVariables } from "#/design/tokens/sizes";
import { page } from "#/platform/page";
import { useAppText } from "#/texts/appText";

/** Hides the splash screen when a gate has something to ask. */
export function useFinishLoading(isReady = true): void {
  const dispatch = useAppDispatch();
  useEffect(() => {
    if (isReady && !getStore().getState().ui.appFinishedLoading) dispatch(setAppFinishedLoading());
  }, [dispatch, isReady]);
}

/** Longer than the pause between the halves of a double press. */
const SETTLING_MS = 300;

/** Otherwise a double press on one question would also answer the next. */
function useIsSettled(): boolean {
  const [isSettled, setIsSettled] = useState(false);
  useEffect(() => {
    const settling = setTimeout(() => setIsSettled(true), SETTLING_MS);
    return () => clearTimeout(settling);
  }, []);
  return isSettled;
}

interface GateScreenProps {
  title: string;
  /** Without it there is no way back. */
  onBack?: () => void;
  children: ReactNode;
}

/** The frame of a question that is shown in place of the app. There is no navigation around it. */
export function GateScreen({ title, onBack, children }: GateScreenProps) {
  const insets = useSafeAreaInsets();
  const { isTablet } = useMediaQueries();
  const previous = useAppText("accessibility_previous");
  const isSettled = useIsSettled();
  useEffect(() => page.focusNewScreen(), []);
  return (
    <View
      style={[
        styles.page,
        { paddingTop: insets.top, paddingBottom: insets.bottom },
        !isSettled && styles.untouchable,
      ]}
    >
      <View style={styles.column}>
        <View style={styles.header}>
          {onBack && (
            <PressableIcon
              iconWidth={getHeaderIconSize(isTablet, 20)}
              pressAreaAlignment={PressAreaAlignment.Left}
              accessibilityLabel={previous}
              onPress={onBack}
            >
              <ChevronLeft
                width={getHeaderIconSize(isTablet, 20)}
                height={getHeaderIconSize(isTablet, 24)}
                color={atomColors.N90EerieBlack}
              />
            </PressableIcon>
          )}
        </View>
        <SubScreenHeaderText big style={styles.title}>
          {title}
        </SubScreenHeaderText>
        {children}
      </View>
    </View>
  );
}

const { gutter, spacing } = designSystemSizes.layout;

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: "center", backgroundColor: atomColors.N10White },
  untouchable: { pointerEvents: "none" },
  column: { flex: 1, width: "100%", maxWidth: 600 },
  header: {
    minHeight: headerVariables.defaultHeight,
    paddingHorizontal: gutter,
    justifyContent: "center",
    alignItems: "flex-start",
  },
  title: { paddingHorizontal: gutter, marginBottom: spacing },
});
