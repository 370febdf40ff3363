/** Removes accents and upper case, for comparing texts: "arabe" finds "Árabe". */
export const foldText = (text: string): string =>
  text
    .normalize("NFD")
    .replace(/[\u0300-\u036F]/g, "")
    .toLocaleLowerCase();
