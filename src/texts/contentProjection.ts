/*
 * Narrows the content groups to those that are in an active package and still lead to a visible
 * label, and returns them both as a list and keyed by id. Groups are first filtered by package,
 * then dropped in repeated passes until nothing changes. Only then are the ids inside the sections
 * trimmed, so that they refer to surviving groups and visible labels.
 */
import type { ContentGroup } from "#/services/records";
import type { ContentGroupsById, PackageMembershipById } from "./contentGroupsSection";

/** Removes all content that the user can't see from the content groups. */
export function projectContentGroups(input: {
  contentGroups: readonly ContentGroup[];
  contentGroupPackageMembershipById: PackageMembershipById;
  effectivePackageKeys: readonly string[];
  visibleLabelIds: readonly number[];
}): { filteredContentGroups: ContentGroup[]; normalizedContentGroups: ContentGroupsById } {
  const visibleLabels = new Set(input.visibleLabelIds);
  const packagesInForce = new Set(input.effectivePackageKeys);
  // A group without a membership entry is tested with the active keys themselves and so passes.
  // With no active keys, every group is dropped.
  const inPackage = input.contentGroups.filter(({ id }) =>
    (input.contentGroupPackageMembershipById[id] ?? input.effectivePackageKeys).some((key) =>
      packagesInForce.has(key),
    ),
  );

  // Removing a group without visible content may leave its parent group empty.
  let remaining = inPackage;
  let remainingIds = new Set(remaining.map(({ id }) => id));
  // If group 1 only refers to group 2, whose labels are all hidden, the first pass drops 2, the
  // second drops 1, and the third changes nothing and ends the loop.
  for (;;) {
    const next = remaining.filter(
      ({ displayName, sections }) =>
        displayName &&
        sections.some(
          ({ childGroupIds, labelIds }) =>
            childGroupIds.some((id) => remainingIds.has(id)) ||
            labelIds.some((id) => visibleLabels.has(id)),
        ),
    );
    if (next.length === remaining.length) break;
    remaining = next;
    remainingIds = new Set(next.map(({ id }) => id));
  }

  const filteredContentGroups = remaining.map((group) => ({
    ...group,
    sections: group.sections.map(({ childGroupIds, labelIds }) => ({
      childGroupIds: childGroupIds.filter((id) => remainingIds.has(id)),
      labelIds: labelIds.filter((id) => visibleLabels.has(id)),
    })),
  }));
  return {
    filteredContentGroups,
    normalizedContentGroups: Object.fromEntries(
      filteredContentGroups.map((group) => [group.id, group]),
    ),
  };
}
