/** Texts are compared with what somebody typed in this form: "arabe" finds "Árabe". */
export const foldText = (text: string): string =>
  text
    .normalize("NFD")
    .replace(/[\u0300-\u036F]/g, "")
    .toLocaleLowerCase();
