// The Myanmar script and its extensions, whose glyphs are taller than ordinary lines.
const tallGlyph = /[\u1000-\u109F\uA9E0-\uA9FE\uAA60-\uAA7F\u{116D0}-\u{116E3}]/u;

/** Whether a text needs taller lines. If a culture is given, only that counts. */
export const requiresTallGlyphSupport = (text: string | undefined, cultureCode?: string): boolean =>
  cultureCode ? cultureCode.startsWith("my") : tallGlyph.test(text ?? "");
