/*
 * Checks a list of entries against a table of tests, one for each member besides the text, and
 * throws a 400 refusal if a single entry fails. The small tests at the top are the building blocks
 * of such tables.
 */
import { Refusal } from "../http/refusal";

type Fits = (value: unknown) => boolean;

export const isText: Fits = (value) => typeof value === "string";
export const isSwitch: Fits = (value) => typeof value === "boolean";
export const isNumber: Fits = (value) => typeof value === "number";
export const isOneOf =
  (...choices: string[]): Fits =>
  (value) =>
    choices.includes(value as string);

/** Refuses an invalid script at once. Otherwise its errors would only show later, when it is played. */
export function checkScript<Entry extends { text: string }>(
  script: Entry[],
  fields: Record<Exclude<keyof Entry, "text">, Fits>,
): void {
  const isEntry = (entry: unknown) =>
    typeof entry === "object" &&
    entry !== null &&
    isText((entry as Entry).text) &&
    Object.entries<Fits>(fields).every(([name, fits]) => {
      const value = (entry as Record<string, unknown>)[name];
      // A member can be missing, but null counts as a value and fails tests such as `isText`.
      return value === undefined || fits(value);
    });
  if (!Array.isArray(script) || !script.every(isEntry)) throw new Refusal(400);
}
