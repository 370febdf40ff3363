const join = (...parts: string[]): string => parts.filter(Boolean).join(" ");

/** What stays the same when a hub finishes a sentence. A figure stands for a spoken word. */
const lettersOf = (text: string): string =>
  text
    .toLowerCase()
    .replace(/\p{Nd}/gu, "number")
    .replace(/[^\p{L}\p{M}]/gu, "");

/** Whether words are missing that stood there before: a text breaks off among them, or is much shorter. */
function lacksWords(text: string, before: string): boolean {
  const [letters, all] = [lettersOf(text), lettersOf(before)];
  return letters.length < all.length / 2 || (letters !== all && all.startsWith(letters));
}

/**
 * What a hub has written down of one recording. Words that stood there once stay until its later texts hold as
 * much: it may finish a sentence in several pieces, or hear it again over a new line.
 */
export class SpokenText {
  #settled = "";
  /** Finished, but a new line would hear it again. */
  #finished = "";
  /** Of the sentence that is being written: its finished pieces, and with them what still changes. */
  #pieces = "";
  #growing = "";
  /** What stood there, and has not come back yet. */
  #owed = "";

  take(text: string, isFinal: boolean): void {
    const before = this.#owed || this.#growing;
    const now = join(this.#pieces, text.trim());
    const mustHoldAll = isFinal || this.#owed !== "";
    this.#owed = mustHoldAll && lacksWords(now, before) ? before : "";
    this.#growing = now;
    if (!isFinal) return;
    this.#pieces = now;
    if (this.#owed) return;
    this.#finished = join(this.#finished, now);
    this.#pieces = this.#growing = "";
  }

  /** What is finished won't be heard again. False when nothing new is. */
  settle(): boolean {
    const isNew = this.#finished !== "";
    this.#settled = join(this.#settled, this.#finished);
    this.#finished = "";
    return isNew;
  }

  /** All that isn't settled comes anew. */
  hearAgain(): void {
    this.#owed = join(this.#finished, this.#owed || this.#growing);
    this.#finished = this.#pieces = this.#growing = "";
  }

  /** There is something, and none of it may still change. */
  get isFinished(): boolean {
    return !this.#owed && !this.#growing && String(this) !== "";
  }

  /** Whether a text of the whole recording leaves out nothing that the hub has written, and maybe taken back. */
  isHeldBy(whole: string): boolean {
    const isTakenBack = this.#pieces !== "" && this.#growing === this.#pieces;
    const written = isTakenBack ? join(this.#settled, this.#finished, this.#pieces) : String(this);
    return lettersOf(whole).length >= lettersOf(written).length;
  }

  toString(): string {
    return join(this.#settled, this.#finished, this.#owed || this.#growing);
  }
}

/** As many whole words as there is room for. */
export function fitWords(text: string, longest: number): string {
  if (text.length <= longest) return text;
  const cut = text.slice(0, longest);
  // Some languages write without blanks.
  return text[longest] === " " ? cut : cut.replace(/(?<=\S)\s+\S*$/, "");
}
