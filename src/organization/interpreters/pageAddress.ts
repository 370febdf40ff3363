/** Completes a web address that an organization has typed. Gives undefined if it isn't one of a web page. */
export function getPageAddress(typed: string | null | undefined): string | undefined {
  const address = typed?.trim();
  if (!address) return undefined;
  // "www.example.com" is meant as a page; "javascript:…" is not.
  const complete = /^[a-z][a-z\d+-]*:/i.test(address) ? address : `https://${address}`;
  return /^https?:\/\/[^\s/]/i.test(complete) ? complete : undefined;
}
