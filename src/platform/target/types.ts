/** Which app this is. A browser can run the phone app, too, so this isn't always the system it runs on. */
export type Target = "web" | "android" | "ios";
