import type { Ward } from "./Ward";

/** Lists the events of a conversation, in seconds since the first word. */
export function describe({ room, way, sentences, notices, requests, heardAt, stoppedAt }: Ward) {
  const events = [
    ...sentences.flatMap(({ from, to, words }) => [
      { at: from, what: `says ${words[0]!.text} … ${words.at(-1)!.text}` },
      { at: to, what: "  stops" },
    ]),
    ...room.spoken.flatMap(({ from, to, what, isWhole }) => [
      { at: from, what: `phone: ${what}` },
      { at: to, what: isWhole ? "  phone stops" : "  phone is cut off" },
    ]),
    ...notices.map(({ from }) => ({ at: from, what: "NOTICE" })),
    ...requests.map(({ at, text }) => ({ at, what: `hub asks for ${text}` })),
    ...heardAt.flatMap((at, n) => [
      ...(at - (heardAt[n - 1] ?? -Infinity) > 40 ? [{ at, what: "people are heard" }] : []),
      ...((heardAt[n + 1] ?? Infinity) - at > 40 ? [{ at, what: "nobody is heard" }] : []),
    ]),
    { at: stoppedAt, what: "stop button" },
  ].sort((a, b) => a.at - b.at);
  const zero = sentences[0]?.from ?? 0;
  const timeOf = (at: number) => ((at - zero) / 1000).toFixed(2).padStart(7);
  const lines = events.map(({ at, what }) => `${timeOf(at)} ${what}`);
  return [...lines, `texts: ${way.getTexts().join(" | ")}`].join("\n");
}
