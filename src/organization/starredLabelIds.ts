import type { ContentGroup } from "#/services/records";

/** Collects the phrases of the starred groups and of the groups inside them, each phrase once. */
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
