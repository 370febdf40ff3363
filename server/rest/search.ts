/*
 * Answers a search with the phrases and content groups whose text contains every searched word,
 * best match first. Words may stand in any order and match inside longer words, ignoring case.
 * Both paths use the same handler.
 */
import type { Backend } from "../backend";
import { groupIn, servedCulture } from "../contentInCulture";
import type { Call } from "./call";
import type { Endpoints } from "./endpoints";

interface Hit {
  id: number;
  score: number;
}

export function searchEndpoints(api: Endpoints, { state }: Backend): void {
  const search = (call: Call) => {
    const searched = (call.query("s") ?? "").trim();
    const words = searched.toLowerCase().split(/\s+/).filter(Boolean);
    const culture = servedCulture(state.languages, call.query("lang"));
    // Groups are searched only in localized languages, so their culture can differ from that of
    // the phrases.
    const groupCulture = servedCulture(
      state.languages.filter((language) => language.localized),
      call.query("lang"),
    );

    /** The score of the text that fits best. */
    const hit = (id: number, texts: string[]): Hit[] => {
      const fitting = texts.filter((text) =>
        words.every((word) => text.toLowerCase().includes(word)),
      );
      // The score is the share of the text that the search covers: "head" in "headache" gives 4 /
      // 8 = 0.5. The 0 keeps Math.max from returning -Infinity when nothing fits.
      const score = Math.max(
        0,
        ...fitting.map((text) => Math.min(1, searched.length / text.length)),
      );
      return words.length && score ? [{ id, score }] : [];
    };
    const best = (hits: Hit[]) => hits.sort((a, b) => b.score - a.score);

    return {
      results: {
        labels: best(
          state.phrases.flatMap((phrase) =>
            hit(
              phrase.id,
              (phrase.variants[culture] ?? []).map((variant) => variant.text),
            ),
          ),
        ),
        contentGroups: best(
          state.contentGroups.flatMap((group) =>
            hit(group.id, [groupIn(group, groupCulture, "").displayName]),
          ),
        ),
      },
    };
  };
  api.open("GET /api/search", search);
  api.open("GET /search-v1", search);
}
