/** Pages that the app opens in a browser. */
export const pages: Record<string, { title: string; text: string }> = {
  terms: {
    title: "Terms",
    text: "These are sample terms of the local server. Nothing here binds anybody.",
  },
  privacy: {
    title: "Privacy",
    text: "The local server keeps everything in memory and forgets it when it stops.",
  },
  about: {
    title: "About",
    text: "Lumaro helps healthcare staff and patients who don’t share a language.",
  },
  faq: { title: "FAQ", text: "Questions and answers would stand here." },
  trust: { title: "Trust", text: "How data is protected would stand here." },
  portal: { title: "Portal", text: "Administrators would manage their organization here." },
  "delete-account": {
    title: "Delete account",
    text: "How to ask for the deletion of an account would stand here.",
  },
  home: { title: "Home", text: "The product’s website would stand here." },
  "home/sv": { title: "Home", text: "The product’s website in Swedish would stand here." },
  "home/de": { title: "Home", text: "The product’s website in German would stand here." },
  "home/pt-br": {
    title: "Home",
    text: "The product’s website in Brazilian Portuguese would stand here.",
  },
  instagram: { title: "Instagram", text: "Lumaro’s page there would open." },
  facebook: { title: "Facebook", text: "Lumaro’s page there would open." },
  twitter: { title: "Twitter", text: "Lumaro’s page there would open." },
  linkedin: { title: "LinkedIn", text: "Lumaro’s page there would open." },
};

/**
 * Title and text go into the markup as they stand, so an entry of the table has to be written as
 * HTML: an ampersand or an angle bracket in it would need its entity. The title is used twice, for
 * the browser's tab and for the heading. The doctype must remain the very first thing in the
 * string, or browsers fall back to quirks mode. The charset belongs near the top, since the texts
 * contain curly apostrophes, and the styles are inline so that a page needs no second request.
 */
export const pageOf = ({ title, text }: { title: string; text: string }): string => `<!doctype html>
<html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"><title>${title}</title>
<style>body{font:18px/1.6 system-ui,sans-serif;max-width:36rem;margin:12vh auto;padding:0 1.5rem;color:#1d2b33}h1{font-size:2rem}</style></head>
<body><h1>${title}</h1><p>${text}</p></body></html>`;
