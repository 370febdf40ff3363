import { View } from "react-native";
import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { useAppSelector } from "#/state/storeAccess";
import {
  selectContentEntryPointsState,
  selectDiscoverContentGroups,
} from "#/texts/contentEntryPointsSection";
import { selectContentGroupsState } from "#/texts/contentGroupsSection";
import { Areas } from "./Areas";

interface DiscoverProps {
  /** The width of an area's button. */
  buttonSize: number;
  /** Whether to show all areas if no groups are selected. */
  fallbackToAreas: boolean;
}

/** Selected groups for new users. */
export function Discover({ buttonSize, fallbackToAreas }: DiscoverProps) {
  const groups = useAppSelector(selectDiscoverContentGroups);
  const isLoading = useAppSelector(
    (state) =>
      selectContentEntryPointsState(state).isDataLoading ||
      selectContentGroupsState(state).isDataLoading,
  );
  if (groups.length > 0)
    return (
      <View>
        {groups.map((group) => (
          <ContentGroupListRow key={group.id} contentGroup={group} />
        ))}
      </View>
    );
  return isLoading || !fallbackToAreas ? null : <Areas buttonSize={buttonSize} />;
}
