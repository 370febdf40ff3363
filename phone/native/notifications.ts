import { expoModule } from "../machine/modules";
import { isIos, kept } from "../machine/phone";

/** The user's answers to the permission question. */
export const notifications = kept("notifications", () => ({
  allows: true,
  timesAsked: 0,
  /** Without this file, Android rejects the request for an address at once. */
  hasGoogleFile: true,
}));
/** Android asks a second time as well. */
const mostQuestions = isIos ? 1 : 2;

const permission = async () => {
  const { allows, timesAsked } = notifications;
  const granted = timesAsked > 0 && allows;
  return {
    status: granted ? "granted" : timesAsked === 0 ? "undetermined" : "denied",
    granted,
    canAskAgain: granted || timesAsked < mostQuestions,
    expires: "never",
    ...(isIos && { ios: { status: granted ? 2 : timesAsked === 0 ? 0 : 1 } }),
  };
};

expoModule("ExpoNotificationPermissionsModule", () => ({
  getPermissionsAsync: permission,
  requestPermissionsAsync: () => {
    notifications.timesAsked += 1;
    return permission();
  },
}));
for (const name of [
  "ExpoBackgroundNotificationTasksModule",
  "ExpoBadgeModule",
  "ExpoNotificationCategoriesModule",
  "ExpoNotificationChannelGroupManager",
  "ExpoNotificationChannelManager",
  "ExpoNotificationPresenter",
  "ExpoNotificationScheduler",
  "ExpoNotificationsEmitter",
  "ExpoNotificationsHandlerModule",
  "ExpoTopicSubscriptionModule",
])
  expoModule(name, () => ({}));

expoModule("NotificationsServerRegistrationModule", () => ({
  getRegistrationInfoAsync: async () => null,
}));
expoModule("ExpoPushTokenManager", () => ({
  getDevicePushTokenAsync: async () => {
    if (isIos || notifications.hasGoogleFile) return "address-of-this-phone";
    throw new Error("Default FirebaseApp is not initialized in this process");
  },
}));
