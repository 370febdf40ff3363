import type { ContentGroup } from "#/services/records";

/** The phrases of all sections in order, without duplicates. */
export const getContentGroupLabelIds = ({ sections }: Pick<ContentGroup, "sections">): number[] => [
  ...new Set(sections.flatMap(({ labelIds }) => labelIds)),
];
