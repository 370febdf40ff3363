import Award from "lucide-react-native/icons/award";
import { useMemo } from "react";
import type { Icon } from "#/design/icons/Icon";
import { atomColors } from "#/design/tokens/atomColors";
import { selectHighlightedContentLookup } from "#/discovery/contentHighlightSection";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { definePills, newFilterKey } from "./filterPillRules";

/** The look of the pill for new content, the same on all screens. */
export const newPillLook = {
  icon: Award as Icon,
  selectedStyle: { backgroundColor: atomColors.P80LMRPinkDark, borderColor: "transparent" },
  selectedTextColor: atomColors.P10LavenderBlush,
  defaultStyle: { backgroundColor: atomColors.P10LavenderBlush, borderColor: "transparent" },
  textColor: atomColors.P80LMRPinkDark,
};

const coloured = (backgroundColor: string) => ({
  selectedStyle: { backgroundColor, borderColor: "transparent" },
  selectedTextColor: atomColors.N10White,
  defaultStyle: { backgroundColor: atomColors.N10White, borderColor: atomColors.N80Jet },
  textColor: atomColors.N90EerieBlack,
});
const looks = {
  areas: coloured(atomColors.T90Skobeloff),
  branches: coloured(atomColors.N80Jet),
  playlists: coloured(atomColors.B90LapisLazuli),
};

/** The pills of a branch: one for each type of its children, and one for new ones. */
export function useBranchPills() {
  const newGroups = useAppSelector((state) => selectHighlightedContentLookup(state).contentGroups);
  const area = useAppText("area_singular");
  const areas = useAppText("amount_areas");
  const branch = useAppText("branch_singular");
  const branches = useAppText("amount_branches");
  const playlist = useAppText("playlist_singular");
  const playlists = useAppText("amount_playlists");
  const oneNew = useAppText("newSingular");
  const severalNew = useAppText("amount_new");
  return useMemo(() => {
    const named = (singular: string, plural: string) => ({
      nameProps: { singular, plural, pluralAmountSubstitutionKey: "%amount%" },
    });
    const ofType = (type: ContentGroup["type"]) => ({
      filterFunction: (group: ContentGroup) => group.type === type,
    });
    // If areas and branches have the same name, they share a pill.
    const isOneKind = areas === branches;
    const ofEither = { filterFunction: ({ type }: ContentGroup) => /^(Area|Branch)$/.test(type) };
    return definePills<ContentGroup>([
      {
        key: "areas",
        ...(isOneKind ? ofEither : ofType("Area")),
        ...named(area, areas),
        ...looks.areas,
      },
      {
        key: "branches",
        filterFunction: ({ type }) => !isOneKind && type === "Branch",
        ...named(branch, branches),
        ...looks.branches,
      },
      {
        key: "playlists",
        ...ofType("Playlist"),
        ...named(playlist, playlists),
        ...looks.playlists,
      },
      {
        key: newFilterKey,
        filterFunction: ({ id }) => !!newGroups[id],
        ...named(oneNew, severalNew),
        ...newPillLook,
      },
    ]);
  }, [area, areas, branch, branches, playlist, playlists, oneNew, severalNew, newGroups]);
}
