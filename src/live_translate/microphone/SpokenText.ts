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
 * What a hub has written down of one recording. Words that stood there stay until its later texts hold as much: after a
 * lost line it begins anew, and of two sentences in one breath it may finish the second one much later. Without this,
 * the text would count as whole before that.
 */
export class SpokenText {
  #settled = "";
  /** Finished, but a new line would hear it again. */
  #finished = "";
  #growing = "";
  /** What stood there behind the settled text, and has not come back yet. */
  #owed = "";

  /** Tells whether the hub has written more than before. */
  take(text: string, isFinal: boolean): boolean {
    const heard = join(this.#finished, this.#growing);
    const before = this.#owed || heard;
    const now = join(this.#finished, text.trim());
    const mustHoldAll = isFinal || this.#owed !== "";
    this.#owed = mustHoldAll && lacksWords(now, before) ? before : "";
    if (isFinal) this.#finished = now;
    this.#growing = isFinal ? "" : text.trim();
    return lettersOf(now).length > lettersOf(heard).length;
  }

  /** What is finished won't be heard again. `whole`: the same sound written down at once, in its place. */
  settle(whole = this.#finished): void {
    this.#settled = join(this.#settled, whole);
    this.#finished = this.#growing = this.#owed = "";
  }

  /** All that isn't settled comes anew. */
  hearAgain(): void {
    this.#owed = this.#unsettled;
    this.#finished = this.#growing = "";
  }

  /** There is something, and none of it may still change. */
  get isFinished(): boolean {
    return !this.#owed && !this.#growing && String(this) !== "";
  }

  /** Whether the same sound written down at once leaves out nothing that the hub has told, and not taken back. */
  isHeldBy(whole: string): boolean {
    const told = this.#growing || !this.#finished ? this.#unsettled : this.#finished;
    return lettersOf(whole).length >= lettersOf(told).length;
  }

  get #unsettled(): string {
    return this.#owed || join(this.#finished, this.#growing);
  }

  toString(): string {
    return join(this.#settled, this.#unsettled);
  }
}

/** As many whole words as there is room for. */
export function fitWords(text: string, longest: number): string {
  if (text.length <= longest) return text;
  const cut = text.slice(0, longest);
  // Some languages write without blanks.
  return text[longest] === " " ? cut : cut.replace(/(?<=\S)\s+\S*$/, "");
}
