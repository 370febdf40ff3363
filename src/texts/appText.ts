import { useAppSelector } from "#/state/storeAccess";
import type { AppTextKey } from "./AppTextKey";
import type { AppTextsState } from "./appTextsSection";
import { builtInTexts } from "./builtInTexts";

/** Its texts and language list replace missing ones of other cultures. */
export const DEFAULT_LOCALE = "en-US";

/** Shown for a missing text, instead of its key. */
const blankText = " ";

export interface AppTextOptions {
  /** The culture whose texts are preferred, such as the patient's. */
  cultureOverride?: string;
  /** Whether English replaces a missing text. False for texts that switch a feature on by their presence. */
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

/** Gives the text of a key in a culture, or in English without one. Views use `useAppText`. */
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

/** Gives the text of a key in the user's language. */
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

/** Whether a text was found. */
export function foundAppTextMatch(text: string | undefined): boolean {
  return !!text && text !== blankText;
}

/**
 * Replaces `%name%` by its value. Works in one pass, so that values may contain percent signs.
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
  /** The position among the elements of the same type, to distinguish several links of a text. */
  typeOrder: number;
}

const markedSpan = /(<(?:link|em)>.+?<\/(?:link|em)>)/;
const firstTag = /<(.+?)>/;
const firstTagPair = /<.*?>(.*?)<\/.*?>/;
const typeByTag: Partial<Record<string, AppTextElementType>> = { link: "Link", em: "Emphasis" };

/** Splits a text with markup for links and emphasis into elements. */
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
