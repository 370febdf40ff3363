import { expoModule } from "../machine/modules";
import { isIos, kept } from "../machine/phone";

/** What the user answers when asked, and has answered. */
const notifications = kept("notifications", () => ({ allows: true, isAsked: false }));

const permission = async () => {
  const granted = notifications.isAsked && notifications.allows;
  const canAskAgain = !notifications.isAsked;
  return {
    status: granted ? "granted" : canAskAgain ? "undetermined" : "denied",
    granted,
    canAskAgain,
    expires: "never",
    ...(isIos && { ios: { status: granted ? 2 : canAskAgain ? 0 : 1 } }),
  };
};

expoModule("ExpoNotificationPermissionsModule", () => ({
  getPermissionsAsync: permission,
  requestPermissionsAsync: () => {
    notifications.isAsked = true;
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
  "ExpoPushTokenManager",
  "NotificationsServerRegistrationModule",
  "ExpoTopicSubscriptionModule",
])
  expoModule(name, () => ({}));
