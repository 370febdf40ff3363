/** What breaks layouts that were only looked at in English. */
export const longWords = {
  german: "Krankenhausentlassungsbericht",
  germanSentence: "Haben Sie eine Medikamentenunverträglichkeit oder Lebensmittelallergie?",
  arabic: "هل تعاني من حساسية تجاه أي دواء أو طعام؟",
  arabicShort: "العربية",
  thai: "คุณแพ้ยาหรืออาหารอะไรบ้างหรือเปล่า",
};
