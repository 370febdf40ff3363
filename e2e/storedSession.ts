import type { Page } from "@playwright/test";

/** What the app has saved in this browser. Call it on a page of its origin. */
export function savedTexts(page: Page): Promise<Record<string, string>> {
  return page.evaluate(async () => {
    const done = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const database = await done(indexedDB.open("lumaro"));
    const texts = database.transaction("texts").objectStore("texts");
    const [keys, values] = [await done(texts.getAllKeys()), await done(texts.getAll())];
    database.close();
    return Object.fromEntries(keys.map((key, index) => [String(key), values[index] as string]));
  });
}

/** Saves texts as the app does, where it may not have been opened yet. Call it on a page of its origin. */
export function saveTexts(page: Page, entries: Record<string, string>): Promise<void> {
  return page.evaluate(
    (given) =>
      new Promise<void>((resolve, reject) => {
        // What a closed page has left to do is older, and must not undo this.
        for (const key of Object.keys(given)) localStorage.removeItem(`lumaro.unfinished/${key}`);
        const opening = indexedDB.open("lumaro", 1);
        opening.onupgradeneeded = () => void opening.result.createObjectStore("texts");
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const database = opening.result;
          const change = database.transaction("texts", "readwrite");
          for (const [key, text] of Object.entries(given))
            change.objectStore("texts").put(text, key);
          change.onerror = () => reject(change.error);
          change.oncomplete = () => {
            database.close();
            resolve();
          };
        };
      }),
    entries,
  );
}
