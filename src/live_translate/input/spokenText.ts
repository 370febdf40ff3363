import { useCallback, useRef, useState } from "react";
import type { TranscriptionUpdateKind } from "../microphone/SpeechInput";

/** One blank between two pieces, also where the first one ends in one already. */
export function joinTextSegments(first: string, second: string): string {
  if (second === "" || first === "") return first || second;
  return `${first}${first.endsWith(" ") ? "" : " "}${second}`;
}

/**
 * What is heard while somebody speaks: finished sentences, and the one that still changes. The recording's end
 * can come before the view has taken in the last sentence, so `take` counts on what was reported, not drawn.
 */
export function useSpokenText() {
  const sentences = useRef([""]);
  const [spoken, setSpoken] = useState("");

  const update = useCallback((next: string[]) => {
    sentences.current = next;
    setSpoken(next.join(" ").trim());
  }, []);

  const clear = useCallback(() => update([""]), [update]);

  /** Grows the text. Gives all of it once the recording has ended, and begins anew. */
  const take = useCallback(
    (text: string, kind: TranscriptionUpdateKind): string | undefined => {
      const finished = sentences.current.slice(0, -1);
      if (kind === "recognizing") update([...finished, text]);
      else if (kind === "recognized") update([...finished, text, ""]);
      else {
        const all = text || sentences.current.join(" ").trim();
        update([""]);
        return all;
      }
      return undefined;
    },
    [update],
  );
  return { spoken, take, clear };
}
