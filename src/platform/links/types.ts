/** All reject for other kinds of addresses, and when no app can open them. */
export type Links = {
  /** Web pages, telephone numbers, mails and text messages: http, https, tel, mailto, sms. */
  openLink(url: string): Promise<void>;
  /** Shows a web page (http, https) over the app; in the browser in a tab of its own. */
  openInAppBrowser(url: string): Promise<void>;
  /** Opens another app by its own scheme. Rejects if it isn't installed. */
  openApp(url: string, scheme: string): Promise<void>;
  /** Opens the app's page in the system's settings, where denied permissions can be granted. null in browsers. */
  openAppSettings: (() => Promise<void>) | null;
};
