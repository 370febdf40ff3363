const PAGES = ["http:", "https:"];
const LINKS = [...PAGES, "tel:", "mailto:", "sms:"];

function checked(url: string, schemes: string[]): string {
  const scheme = /^\s*([a-z][a-z0-9+.-]*:)/i.exec(url)?.[1]?.toLowerCase();
  if (!scheme || !schemes.includes(scheme)) throw new Error("This kind of address is not opened");
  return url.trim();
}

export const checkedLink = (url: string) => checked(url, LINKS);
export const checkedPage = (url: string) => checked(url, PAGES);

/** Rejects schemes that run scripts or read data instead of opening an app. */
export function checkedApp(url: string, scheme: string): string {
  if (/^(javascript|data|file|blob|content|intent|about|vbscript)$/i.test(scheme))
    throw new Error("Not an app's scheme");
  return checked(url, [`${scheme.toLowerCase()}:`]);
}
