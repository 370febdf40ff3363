import { useAppSelector } from "#/state/storeAccess";
import type { AppTextKey } from "./AppTextKey";
import type { AppTextsState } from "./appTextsSection";
import { builtInTexts } from "./builtInTexts";

/** The culture whose texts and language list stand in for missing ones. */
export const DEFAULT_LOCALE = "en-US";

/** What a missing text shows as: a blank, never the name of its key. */
const blankText = " ";

export interface AppTextOptions {
  /** Culture whose texts are tried first, such as the patient's. */
  cultureOverride?: string;
  /** Whether English stands in. Off for texts whose presence switches a feature. */
  useDefaultLanguageFallback?: boolean;
}

const defaultOptions: AppTextOptions = { useDefaultLanguageFallback: true };

function storedText(
  texts: AppTextsState,
  culture: string | undefined,
  key: string,
): string | undefined {
  return (culture && texts[culture]?.[key]?.text) || undefined;
}

function builtInText(key: string): string | undefined {
  return (builtInTexts as Partial<Record<string, string>>)[key] || undefined;
}

/** The text of a key in the user's culture; in English before one is chosen. Views call `useAppText`. */
export function getAppText(
  appTexts: AppTextsState,
  culture: string | undefined,
  key: AppTextKey,
  { cultureOverride, useDefaultLanguageFallback }: AppTextOptions = defaultOptions,
): string {
  return (
    storedText(appTexts, cultureOverride ?? culture, key) ??
    (cultureOverride ? storedText(appTexts, culture, key) : undefined) ??
    (useDefaultLanguageFallback ? storedText(appTexts, DEFAULT_LOCALE, key) : undefined) ??
    builtInText(key) ??
    blankText
  );
}

/** Text of a key in the user's language. The view is drawn again when that text changes. */
export function useAppText(key: AppTextKey, options?: AppTextOptions): string;
export function useAppText(
  key: AppTextKey | undefined,
  options?: AppTextOptions,
): string | undefined;
export function useAppText(
  key: AppTextKey | undefined,
  options?: AppTextOptions,
): string | undefined {
  return useAppSelector(({ entities, settings }) =>
    key ? getAppText(entities.appTexts, settings.userLocale, key, options) : undefined,
  );
}

/** Tells a found text from the blank that stands for a missing one. */
export function foundAppTextMatch(text: string | undefined): boolean {
  return !!text && text !== blankText;
}

/**
 * Puts values in place of `%name%`. One pass over the text, so a value may hold
 * percent signs or `$&` and comes out as it is.
 */
export function fillPlaceholders(text: string, values: Record<string, string | number>): string {
  return text.replace(/%(\w+)%/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : placeholder,
  );
}

export const AppTextElementType = { Text: "Text", Link: "Link", Emphasis: "Emphasis" } as const;
export type AppTextElementType = keyof typeof AppTextElementType;

interface AppTextElement {
  text: string;
  type: AppTextElementType;
  /** Position among the pieces of the same type, which tells the links of one text apart. */
  typeOrder: number;
}

const markedSpan = /(<(?:link|em)>.+?<\/(?:link|em)>)/;
const firstTag = /<(.+?)>/;
const firstTagPair = /<.*?>(.*?)<\/.*?>/;
const typeByTag: Partial<Record<string, AppTextElementType>> = { link: "Link", em: "Emphasis" };

/** Splits a text with link and emphasis markup into the pieces that a view renders. */
export function extractAppTextElements(text: string): AppTextElement[] {
  const counts = { Text: 0, Link: 0, Emphasis: 0 };
  return text
    .split(markedSpan)
    .filter((piece) => piece !== "")
    .map((piece) => {
      const type = typeByTag[firstTag.exec(piece)?.[1] ?? ""] ?? "Text";
      return {
        text: piece.replace(firstTagPair, (_, enclosed: string) => enclosed),
        type,
        typeOrder: counts[type]++,
      };
    });
}
