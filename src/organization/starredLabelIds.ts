import type { ContentGroup } from "#/services/records";

/** Walks through the groups and what they contain, each group once, and gives each phrase once. */
export function collectStarredLabelIds(
  starred: readonly ContentGroup[],
  contentGroups: Partial<Record<number, ContentGroup>>,
): number[] {
  const visited = new Set<number>();
  const labelIds = new Set<number>();
  const visit = (groupId: number) => {
    if (visited.has(groupId)) return;
    visited.add(groupId);
    for (const section of contentGroups[groupId]?.sections ?? []) {
      for (const labelId of section.labelIds) labelIds.add(labelId);
      for (const childId of section.childGroupIds) visit(childId);
    }
  };
  for (const { id } of starred) visit(id);
  return [...labelIds];
}
