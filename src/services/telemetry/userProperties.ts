import type { Organization } from "#/services/records";
import { cutName, FirebaseServices } from "#/services/telemetry/FirebaseServices";
import { outlets, unharmed } from "#/services/telemetry/outlets";

const USER_PROPERTY_KEYS = {
  APP_VARIANT: "AppVariant",
  APP_LANGUAGE: "AppLanguage",
  ENABLED_PACKAGES: "EnabledPackages",
  SHARED_ACCOUNT_USERNAME: "ClinicAccount",
  CLINIC_ID: "ClinicId",
  ORGANIZATION_ID: "OrganizationId",
  ORGANIZATION_NAME: "OrganizationName",
  ACCOUNT_TYPE: "AccountType",
  REPLIES_ENABLED: "RepliesEnabled",
  AUTOPLAY_ENABLED: "AutoplayEnabled",
  AUTOPLAY_LIVE_TRANSLATE_ENABLED: "AutoplayLiveTranslateEnabled",
  AUTOPLAY_HANDS_FREE_ENABLED: "AutoplayHandsFreeEnabled",
  SWAP_LANGUAGES_ON_PACKAGE_SWITCH_ENABLED: "SwapLanguagesOnPackageSwitchEnabled",
  TEXT_SCALE: "TextScale",
  SCREEN_READER_ENABLED: "ScreenReaderEnabled",
  EMAIL_CONFIRMED: "email_confirmed",
} as const;
const USER_PROPERTY_VALUES = { CONSUMER: "Consumer", CLINIC: "Clinic" } as const;

type Value = string | number | boolean;
type Maybe<T> = T | null | undefined;

/** Sets a property that is added to all later events. null or undefined clears it. */
function setUserProperty(name: string, value?: Maybe<Value>): void {
  void FirebaseServices.analytics.trackProperty(cutName(name), value);
  void unharmed(() => outlets.amplitude.identify(name, value ?? null));
}

const keys = USER_PROPERTY_KEYS;

export const UserProperties = {
  standardAppVariant: () => setUserProperty(keys.APP_VARIANT, USER_PROPERTY_VALUES.CONSUMER),
  userLanguage: (culture: Maybe<string>) => setUserProperty(keys.APP_LANGUAGE, culture),
  /** Takes the keys in the form in which a selection is stored. */
  enabledPackages: (packages: Maybe<string>) => setUserProperty(keys.ENABLED_PACKAGES, packages),
  sharedAccountUsername: (username: Maybe<string>) =>
    setUserProperty(keys.SHARED_ACCOUNT_USERNAME, username?.toLowerCase()),
  clinicId: (id: Maybe<number | string>) => setUserProperty(keys.CLINIC_ID, id),
  organization: (organization: Maybe<Pick<Organization, "id" | "name">>) => {
    setUserProperty(keys.ORGANIZATION_NAME, organization?.name?.toLowerCase());
    setUserProperty(keys.ORGANIZATION_ID, organization?.id);
  },
  accountType: (type: Maybe<"clinic" | "personal">) => setUserProperty(keys.ACCOUNT_TYPE, type),
  repliesEnabled: (isOn: boolean) => setUserProperty(keys.REPLIES_ENABLED, isOn),
  autoplayPhrasesEnabled: (isOn: boolean) => setUserProperty(keys.AUTOPLAY_ENABLED, isOn),
  autoplayTakeTurnsEnabled: (isOn: boolean) =>
    setUserProperty(keys.AUTOPLAY_LIVE_TRANSLATE_ENABLED, isOn),
  autoplayHandsFreeEnabled: (isOn: boolean) =>
    setUserProperty(keys.AUTOPLAY_HANDS_FREE_ENABLED, isOn),
  swapLanguagesOnPackageSwitchEnabled: (isOn: boolean) =>
    setUserProperty(keys.SWAP_LANGUAGES_ON_PACKAGE_SWITCH_ENABLED, isOn),
  textScale: (scale: number) => setUserProperty(keys.TEXT_SCALE, scale),
  screenReaderEnabled: (isOn: boolean) => setUserProperty(keys.SCREEN_READER_ENABLED, isOn),
  emailConfirmed: (isConfirmed: boolean) => setUserProperty(keys.EMAIL_CONFIRMED, isConfirmed),
};
