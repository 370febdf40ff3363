import X from "lucide-react-native/icons/x";
import type { Icon } from "#/design/icons/Icon";
import { Routes } from "#/routes/routes";
import { screens } from "../screens";
import { fading } from "../settingScreens";
import { StackOfScreens, type ScreenTable } from "../StackOfScreens";
import { useDefaultTransition } from "../transitions";
import { contentScreens } from "./contentScreens";

const searchScreens: ScreenTable = {
  Search: { view: screens.Search },
  WhatsNew: { view: screens.WhatsNew, header: "generic", title: "discover", options: fading },
  NewPhrases: {
    view: screens.NewPhrases,
    header: "generic",
    title: "contentHighlight_newPhrasesPageTitle",
    options: fading,
  },
  SquareCardCarousel: {
    view: screens.SquareCardCarousel,
    header: "generic",
    title: "squareCardCarousel_title",
    options: fading,
  },
  RecentlyUsed: {
    view: screens.RecentlyUsed,
    header: "generic",
    title: "playlists_recentlyUsedTitle",
    options: fading,
  },
  Feedback: { view: screens.Feedback, header: "generic" },
  TargetLanguageSelector: {
    view: screens.TargetLanguageSelector,
    header: "generic",
    title: "translateTo",
    options: fading,
  },
  ActiveSearch: {
    view: screens.ActiveSearch,
    header: "generic",
    options: { actionIcon: X as Icon },
  },
  ...contentScreens,
};

/** The tab of the verified phrases. */
export function SearchNavigator() {
  const transition = useDefaultTransition();
  return (
    <StackOfScreens
      screens={searchScreens}
      initialRouteName={Routes.Search}
      getOptions={() => transition}
    />
  );
}
