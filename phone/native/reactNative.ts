// The native modules that React Native's own JavaScript uses, except for networking.
import { appProcess, emitToApp, reactModule } from "../machine/modules";
import { folders, isIos, kept } from "../machine/phone";
import { microphone } from "../sound/microphone";

const events = { addListener: () => {}, removeListeners: () => {} };
type Tell<T> = (value: T) => void;

const size = { width: 390, height: 844, scale: 3, fontScale: 1 };

reactModule("PlatformConstants", () => ({
  getConstants: () => ({
    isTesting: true,
    reactNativeVersion: require("react-native/Libraries/Core/ReactNativeVersion").version,
    ...(isIos
      ? {
          osVersion: "16.4",
          systemName: "iOS",
          interfaceIdiom: "phone",
          forceTouchAvailable: false,
        }
      : {
          Version: 34,
          Release: "14",
          Model: "Pixel 8",
          Brand: "google",
          Manufacturer: "Google",
          uiMode: "normal",
        }),
  }),
}));
reactModule("DeviceInfo", () => ({
  getConstants: () => ({
    Dimensions: isIos
      ? { window: size, screen: size }
      : {
          windowPhysicalPixels: { ...size, width: 1170, height: 2532, densityDpi: 480 },
          screenPhysicalPixels: { ...size, width: 1170, height: 2532, densityDpi: 480 },
        },
  }),
}));
reactModule("SourceCode", () => ({
  getConstants: () => ({
    scriptURL: isIos ? `file://${folders.bundle}/main.jsbundle` : "assets://index.android.bundle",
  }),
}));
reactModule("NativeMicrotasksCxx", () => ({ queueMicrotask: machine.queueMicrotask }));
reactModule("NativeIdleCallbacksCxx", () => ({
  // Runs even while timers are paused.
  requestIdleCallback: (run: Tell<object>) =>
    setImmediate(() => run({ didTimeout: false, timeRemaining: () => 50 })),
  cancelIdleCallback: (id: number) => clearImmediate(id),
}));

/** The state of the app, as the system reports it. */
export const front = kept("front", () => ({ state: "active" }));

export function setAppState(state: "active" | "inactive" | "background"): void {
  front.state = state;
  if (!isIos) appProcess().areTimersResting = state !== "active";
  emitToApp("appStateDidChange", { app_state: state });
  if (!isIos) emitToApp("appStateFocusChange", state === "active");
}
reactModule("AppState", () => ({
  ...events,
  getConstants: () => ({ initialAppState: front.state }),
  getCurrentAppState: (tell: Tell<object>) => tell({ app_state: front.state }),
}));

reactModule("Appearance", () => ({
  ...events,
  getColorScheme: () => "light",
  setColorScheme: () => {},
}));
reactModule("I18nManager", () => ({
  getConstants: () => ({ isRTL: false, doLeftAndRightSwapInRTL: true, localeIdentifier: "en_US" }),
  allowRTL: () => {},
  forceRTL: () => {},
  swapLeftAndRightInRTL: () => {},
}));
reactModule("StatusBarManager", () => ({
  ...events,
  getConstants: () => ({ HEIGHT: 47, DEFAULT_BACKGROUND_COLOR: 0 }),
  getHeight: (tell: Tell<object>) => tell({ height: 47 }),
  setColor: () => {},
  setTranslucent: () => {},
  setStyle: () => {},
  setHidden: () => {},
  setNetworkActivityIndicatorVisible: () => {},
}));
reactModule("Vibration", () => ({
  vibrate: () => {},
  vibrateByPattern: () => {},
  cancel: () => {},
}));
reactModule("SoundManager", () => ({ playTouchSound: () => {} }));

const no = (tell: Tell<boolean>) => tell(false);

/** The announcements for screen readers, and whether the phone's own microphone was open. */
export const announcements = kept(
  "announcements",
  () => [] as { text: string; isOverheard: boolean }[],
);
const announce = (text: string) =>
  void announcements.push({ text, isOverheard: microphone.recorder !== undefined });
if (isIos)
  reactModule("AccessibilityManager", () => ({
    ...events,
    getCurrentBoldTextState: no,
    getCurrentGrayscaleState: no,
    getCurrentInvertColorsState: no,
    getCurrentReduceMotionState: no,
    getCurrentReduceTransparencyState: no,
    getCurrentVoiceOverState: no,
    setAccessibilityContentSizeMultipliers: () => {},
    setAccessibilityFocus: () => {},
    announceForAccessibility: announce,
    announceForAccessibilityWithOptions: announce,
  }));
else
  reactModule("AccessibilityInfo", () => ({
    isReduceMotionEnabled: no,
    isTouchExplorationEnabled: no,
    isAccessibilityServiceEnabled: no,
    setAccessibilityFocus: () => {},
    announceForAccessibility: announce,
    getRecommendedTimeoutMillis: (ms: number, tell: Tell<number>) => tell(ms),
  }));

/** Addresses that the app has opened through the system. */
export const openedAddresses = kept("openedAddresses", () => [] as string[]);
const links = () => ({
  ...events,
  getInitialURL: async () => null,
  canOpenURL: async () => true,
  openURL: async (url: string) => void openedAddresses.push(url),
  openSettings: async () => {},
});
reactModule(isIos ? "LinkingManager" : "IntentAndroid", links);
if (!isIos) reactModule("DeviceEventManager", () => ({ invokeDefaultBackPressHandler: () => {} }));
if (isIos)
  reactModule("SettingsManager", () => ({
    getConstants: () => ({ settings: {} }),
    setValues: () => {},
    deleteValues: () => {},
  }));

reactModule("ImageLoader", () => ({
  getSize: async () => (isIos ? [320, 240] : { width: 320, height: 240 }),
  prefetchImage: async () => true,
  abortRequest: () => {},
  queryCache: async () => ({}),
}));
