/*
 * Lists sample highlights with publish dates counted back from a given day, newest first. The
 * records hold little more than ids. highlightIn later looks these up in the state and adds names,
 * types and translations, so an id changed here must also exist there.
 */
import type { ContentHighlight } from "../../src/services/records";

/** Names and translations are added for the requested culture. */
export interface HighlightRecord extends Omit<
  ContentHighlight,
  "contentGroup" | "language" | "phrases"
> {
  contentGroup?: { id: number; name?: string; imageUrl?: string };
  language?: { id: number; name?: string };
  phrases?: { labelId: number; areaIds: number[]; translation?: string }[];
}

const day = 24 * 60 * 60 * 1000;

export function highlightsOf(today: Date): HighlightRecord[] {
  // Goes back in steps of 24 hours and keeps only the UTC date, so each result is midnight UTC. At
  // 15:30 UTC, ago(1) gives the start of the previous UTC day. Near midnight this can differ from
  // the local date.
  const ago = (days: number) =>
    `${new Date(today.getTime() - days * day).toISOString().slice(0, 10)}T00:00:00Z`;
  return [
    { id: 901, publishDate: ago(1), contentType: "ContentGroup", contentGroup: { id: 14 } },
    {
      id: 902,
      publishDate: ago(2),
      contentType: "Phrases",
      phrases: [
        { labelId: 102, areaIds: [12] },
        { labelId: 401, areaIds: [18] },
        { labelId: 402, areaIds: [18] },
      ],
    },
    { id: 903, publishDate: ago(3), contentType: "Language", language: { id: 6 } },
    {
      id: 904,
      publishDate: ago(5),
      contentType: "ContentGroup",
      contentGroup: { id: 19 },
      packages: ["kids"],
    },
    {
      id: 905,
      publishDate: ago(10),
      contentType: "ContentGroup",
      contentGroup: { id: 16, imageUrl: "{origin}/files/images/group-16.svg" },
    },
    {
      id: 906,
      publishDate: ago(40),
      contentType: "ContentGroup",
      contentGroup: { id: 18 },
      packages: ["md"],
    },
    { id: 907, publishDate: ago(150), contentType: "ContentGroup", contentGroup: { id: 11 } },
    {
      id: 908,
      publishDate: ago(400),
      contentType: "Phrases",
      phrases: [{ labelId: 403, areaIds: [18] }],
    },
  ];
}
