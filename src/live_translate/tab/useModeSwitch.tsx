/*
 * Builds the mode switch once and puts it in one of two places: in the header on a low screen,
 * otherwise in the returned value. Where hands-free isn't possible there is no switch in either.
 */
import { useNavigation } from "@react-navigation/native";
import { type ReactNode, useLayoutEffect, useMemo } from "react";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";
import { LiveTranslateModeSwitch } from "../modes/LiveTranslateModeSwitch";
import type { useLiveTranslateMode } from "./useLiveTranslateMode";

/**
 * Gives the mode switch for the page to render. On a phone in landscape it stands in the header instead, since the
 * page has no room for it.
 */
export function useModeSwitch(mode: ReturnType<typeof useLiveTranslateMode>): ReactNode {
  const navigation = useNavigation<AppNavigation>();
  const { isLowScreen } = useMediaQueries();
  const takeTurns = useAppText("liveTranslate_mode_1");
  const handsFree = useAppText("liveTranslate_mode_2");
  const { canBeHandsFree, selected, chooseTakeTurns, chooseHandsFree } = mode;
  // Kept between renders because the effect below depends on it. A new element each time would set
  // the header options after every render.
  const modeSwitch = useMemo(
    () =>
      canBeHandsFree ? (
        <LiveTranslateModeSwitch
          selectedMode={selected}
          handsOnLabel={takeTurns}
          handsFreeLabel={handsFree}
          onHandsOnPress={chooseTakeTurns}
          onHandsFreePress={chooseHandsFree}
        />
      ) : null,
    [canBeHandsFree, selected, takeTurns, handsFree, chooseTakeTurns, chooseHandsFree],
  );
  // Runs before the screen is painted, so the switch doesn't appear late. An undefined headerTitle
  // takes it out of the header when the screen is no longer low.
  useLayoutEffect(
    () => navigation.setOptions({ headerTitle: isLowScreen ? () => modeSwitch : undefined }),
    [navigation, isLowScreen, modeSwitch],
  );
  return isLowScreen ? null : modeSwitch;
}
