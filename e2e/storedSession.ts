import type { Page } from "@playwright/test";

/** Reads what the app has saved in this browser. Call it on a page of the app's origin. */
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

/** Saves texts in the app's format, even before its first start. Call it on a page of the app's origin. */
export function saveTexts(page: Page, entries: Record<string, string>): Promise<void> {
  return page.evaluate(
    (given) =>
      new Promise<void>((resolve, reject) => {
        // The unfinished changes of a closed page are older and must not overwrite these.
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
