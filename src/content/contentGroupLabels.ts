import type { ContentGroup } from "#/services/records";

/** The phrases of all sections, each once, in their order. */
export const getContentGroupLabelIds = ({ sections }: Pick<ContentGroup, "sections">): number[] => [
  ...new Set(sections.flatMap(({ labelIds }) => labelIds)),
];
