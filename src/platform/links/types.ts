/** All reject for other kinds of address than named, and when nothing can open it. */
export type Links = {
  /** Web pages, telephone numbers, mails and text messages: http, https, tel, mailto, sms. */
  openLink(url: string): Promise<void>;
  /** Shows a web page (http, https) over the app; in the browser in a tab of its own. */
  openInAppBrowser(url: string): Promise<void>;
  /** Opens another app by its own scheme; where it isn't installed this rejects. */
  openApp(url: string, scheme: string): Promise<void>;
  /** The app's page in the system's settings, where denied permissions can be given. null in browsers. */
  openAppSettings: (() => Promise<void>) | null;
};
