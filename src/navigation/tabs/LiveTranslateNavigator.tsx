import { Routes, type TabScreens } from "#/routes/routes";
import { screens } from "../screens";
import { StackOfScreens, type ScreenEntry } from "../StackOfScreens";
import { useTransitions } from "../transitions";

const liveTranslateScreens: Record<TabScreens["TabLiveTranslate"], ScreenEntry> = {
  LiveTranslateSourceLanguageSelector: {
    view: screens.LiveTranslateSourceLanguageSelector,
    header: "generic",
    title: "translateFrom",
  },
  LiveTranslateTargetLanguageSelector: {
    view: screens.LiveTranslateTargetLanguageSelector,
    header: "generic",
    title: "translateTo",
  },
  LiveTranslate: { view: screens.LiveTranslate, header: "liveTranslate", title: "liveTranslate" },
  LiveTranslateOutput: {
    view: screens.LiveTranslateOutput,
    header: "liveTranslate",
    title: "liveTranslate",
  },
  LiveTranslateHandsFreeOutput: {
    view: screens.LiveTranslateHandsFreeOutput,
    header: "liveTranslate",
    title: "liveTranslate",
  },
};

export function LiveTranslateNavigator() {
  const { stack } = useTransitions();
  return (
    <StackOfScreens
      screens={liveTranslateScreens}
      initialRouteName={Routes.LiveTranslate}
      getOptions={(name) =>
        // Not animated, since the conversation already runs while this screen opens.
        name === Routes.LiveTranslateHandsFreeOutput ? { animation: "none" } : stack
      }
    />
  );
}
