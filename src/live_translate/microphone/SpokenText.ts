/** What a hub has written down of one recording: finished sentences, and the one that still changes. */
export class SpokenText {
  readonly #finished: string[] = [];
  #growing = "";

  static of(text: string): SpokenText {
    const whole = new SpokenText();
    whole.take(text, true);
    return whole;
  }

  take(text: string, isFinal: boolean): void {
    if (isFinal) this.#finished.push(text.trim());
    this.#growing = isFinal ? "" : text.trim();
  }

  get isFinished(): boolean {
    return this.#growing === "";
  }

  toString(): string {
    return [...this.#finished, this.#growing].filter(Boolean).join(" ");
  }
}

/** As many whole words as there is room for. */
export function fitWords(text: string, longest: number): string {
  if (text.length <= longest) return text;
  const cut = text.slice(0, longest);
  // Some languages write without blanks.
  return text[longest] === " " ? cut : cut.replace(/(?<=\S)\s+\S*$/, "");
}
