/** What the app is. The browser can run the phone app too, so this is not always what it runs on. */
export type Target = "web" | "android" | "ios";
