import X from "lucide-react-native/icons/x";
import type { Icon } from "#/design/icons/Icon";
import { Routes, type TabScreens } from "#/routes/routes";
import { screens } from "../screens";
import { StackOfScreens, type ScreenEntry } from "../StackOfScreens";
import { useDefaultTransition } from "../transitions";
import { contentScreens } from "./contentScreens";

const searchScreens: Record<TabScreens["TabSearch"], ScreenEntry> = {
  Search: { view: screens.Search },
  WhatsNew: { view: screens.WhatsNew, header: "generic", title: "discover" },
  NewPhrases: {
    view: screens.NewPhrases,
    header: "generic",
    title: "contentHighlight_newPhrasesPageTitle",
  },
  SquareCardCarousel: {
    view: screens.SquareCardCarousel,
    header: "generic",
    title: "squareCardCarousel_title",
  },
  RecentlyUsed: {
    view: screens.RecentlyUsed,
    header: "generic",
    title: "playlists_recentlyUsedTitle",
  },
  Feedback: { view: screens.Feedback, header: "generic" },
  TargetLanguageSelector: {
    view: screens.TargetLanguageSelector,
    header: "generic",
    title: "translateTo",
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
