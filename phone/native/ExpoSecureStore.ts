/*
 * Keeps the app's secrets as strings in one map, which reads, writes and deletions address by
 * service and key together. The asynchronous calls do the same work as the synchronous ones, but
 * report an error as a rejection.
 */
import { expoModule } from "../machine/modules";
import { isIos, kept } from "../machine/phone";
import { diskSpace } from "./ExpoSQLite";

/** On iOS the keychain outlives the app. */
export const keychain = kept("keychain", () => new Map<string, string>());

interface Options {
  keychainService?: string;
}
/**
 * Without a service, "token" is stored as "app:token" on iOS and "key_v1:token" on Android. A
 * value is found again only with the service it was written with.
 */
const placeOf = (key: string, { keychainService = isIos ? "app" : "key_v1" }: Options) =>
  `${keychainService}:${key}`;

expoModule("ExpoSecureStore", () => {
  const read = (key: string, options: Options) => keychain.get(placeOf(key, options)) ?? null;
  const write = (value: string, key: string, options: Options) => {
    // Checked before the map changes, so a failed write leaves the earlier value in place.
    if (!isIos && !diskSpace.isLeft) throw new Error("Could not encrypt the value for SecureStore");
    keychain.set(placeOf(key, options), value);
  };
  const accessibility = {
    AFTER_FIRST_UNLOCK: 0,
    AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY: 1,
    ALWAYS: 2,
    WHEN_PASSCODE_SET_THIS_DEVICE_ONLY: 3,
    ALWAYS_THIS_DEVICE_ONLY: 4,
    WHEN_UNLOCKED: 5,
    WHEN_UNLOCKED_THIS_DEVICE_ONLY: 6,
  };
  return {
    ...(isIos && accessibility),
    getValueWithKeyAsync: async (key: string, options: Options) => read(key, options),
    getValueWithKeySync: read,
    setValueWithKeyAsync: async (value: string, key: string, options: Options) =>
      write(value, key, options),
    setValueWithKeySync: write,
    deleteValueWithKeyAsync: async (key: string, options: Options) =>
      void keychain.delete(placeOf(key, options)),
    canUseBiometricAuthentication: () => false,
  };
});
