/** Fonts come with the app on phones; the browser has to fetch them first. */
export const fontsReady: Promise<void> = Promise.resolve();
