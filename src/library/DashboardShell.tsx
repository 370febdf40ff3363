import { useFocusEffect } from "@react-navigation/native";
import { useCallback } from "react";
import { ExpandingSearchScreen } from "#/design/expandingSearch/ExpandingSearchScreen";
import { useAppText } from "#/texts/appText";
import { DashboardHeader } from "./DashboardHeader";
import { useDashboardSideMenu } from "./DashboardSideMenuContext";
import { LibrarySearchContext } from "./frame/librarySearch";
import { Dashboard } from "./home/Dashboard";
import { LibrarySearchResults } from "./home/laterParts";

/** The first screen of the home tab: the library under its header, and the search over both. */
export function DashboardShell() {
  const { closeMenu, isMenuVisible } = useDashboardSideMenu();
  useFocusEffect(useCallback(() => closeMenu, [closeMenu]));
  return (
    <ExpandingSearchScreen
      header={<DashboardHeader />}
      placeholder={useAppText("search")}
      testIDPrefix="library"
      renderContent={({ onSearch, presentation }) => (
        <LibrarySearchContext.Provider value={presentation}>
          <Dashboard scrollEnabled={!isMenuVisible} onSearch={onSearch} />
        </LibrarySearchContext.Provider>
      )}
      renderResults={(query) => <LibrarySearchResults query={query} />}
    />
  );
}
