import { reactModule } from "../machine/modules";
import { isIos } from "../machine/phone";

/** Sends the reports from JavaScript to the address in the build's settings. */
reactModule("RNSentry", () => {
  let dsn: URL | undefined;
  const tellNothing = async () => null;
  return {
    initNativeSdk: async (options: { dsn: string }) => {
      dsn = new URL(options.dsn);
      return true;
    },
    captureEnvelope: async (bytes: string) => {
      if (!dsn) return false;
      await machine.fetch(`${dsn.origin}/api${dsn.pathname}/envelope/`, {
        method: "POST",
        body: Buffer.from(bytes, "base64"),
      });
      return true;
    },
    fetchNativeRelease: async () => ({
      build: "1",
      id: "app.lumaro",
      version: "1.0.0",
    }),
    fetchNativeSdkInfo: async () => ({
      name: isIos ? "sentry.cocoa" : "sentry.java.android",
      version: "8",
    }),
    fetchNativeDeviceContexts: tellNothing,
    fetchNativeAppStart: tellNothing,
    fetchModules: tellNothing,
    fetchNativePackageName: () => "app.lumaro",
    fetchNativeStackFramesBy: () => null,
    getCurrentReplayId: () => null,
    captureReplay: tellNothing,
    disableNativeFramesTracking() {},
    addBreadcrumb() {},
    clearBreadcrumbs() {},
    setTag() {},
    setExtra() {},
    setContext() {},
    setUser() {},
    setAttribute() {},
    setAttributes() {},
    addListener() {},
    removeListeners() {},
  };
});
