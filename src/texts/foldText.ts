/** Folds a text for comparing it with typed text: "arabe" finds "Árabe". */
export const foldText = (text: string): string =>
  text
    .normalize("NFD")
    .replace(/[\u0300-\u036F]/g, "")
    .toLocaleLowerCase();
