/*
 * Joins the dashboard header, the feed and the search in one expanding search screen. That screen
 * owns the query and hands it to ActiveSearchHoc, which therefore draws no field of its own.
 */
import { useFocusEffect } from "@react-navigation/native";
import { useCallback } from "react";
import { ExpandingSearchScreen } from "#/design/expandingSearch/ExpandingSearchScreen";
import { DashboardHeader } from "#/library/DashboardHeader";
import { useDashboardSideMenu } from "#/library/DashboardSideMenuContext";
import { useAppText } from "#/texts/appText";
import { ActiveSearchHoc } from "./ActiveSearch";
import { VerifiedPhrasesSearchContent } from "./VerifiedPhrasesSearchContent";

/** The first screen of the verified phrases: the feed and the search. */
export function Search() {
  const { closeMenu } = useDashboardSideMenu();
  // closeMenu is returned, not called, so it runs as cleanup when the screen loses focus.
  // useCallback keeps the effect from being run again on each render.
  useFocusEffect(useCallback(() => closeMenu, [closeMenu]));
  return (
    <ExpandingSearchScreen
      header={<DashboardHeader />}
      placeholder={useAppText("mainSearch_placeholder")}
      testIDPrefix="verified"
      showResultsWhenEmpty
      renderContent={(search) => <VerifiedPhrasesSearchContent {...search} />}
      renderResults={(query) => <ActiveSearchHoc resultsQuery={query} />}
    />
  );
}
