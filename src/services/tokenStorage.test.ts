import { expect, it, vi } from "vitest";

vi.hoisted(() => {
  process.env.EXPO_PUBLIC_TARGET = "android";
});

import { secureStorage } from "#/platform/storage";
import { getStoredTokenData, removeTokenData, storeTokens } from "#/services/tokenStorage";

it("reads a phone's secure storage once after each change, and again after a failure", async () => {
  const read = vi.spyOn(secureStorage, "getItem");
  const expiry = "2099-01-01T00:00:00.000Z";
  await storeTokens({ token: "A", refreshToken: "R", tokenExpiryDate: expiry, roles: [] });
  await Promise.all([getStoredTokenData(), getStoredTokenData()]);
  expect(read).toHaveBeenCalledTimes(3);

  const change = storeTokens({ token: "B", refreshToken: "S", tokenExpiryDate: expiry, roles: [] });
  await Promise.resolve();
  read.mockRejectedValueOnce(new Error("database is locked"));
  expect((await getStoredTokenData()).token).toBe("B");
  await change;
  await removeTokenData(() => {});
  expect(await getStoredTokenData()).toEqual({
    token: null,
    refreshToken: null,
    tokenExpiryDate: null,
  });
});

it("gives the last token to the sign-out if the storage fails", async () => {
  await storeTokens({ token: "A", refreshToken: "R", tokenExpiryDate: "", roles: [] });
  const fail = () => Promise.reject(new Error("disk I/O error"));
  const failing = [
    vi.spyOn(secureStorage, "getItem").mockImplementation(fail),
    vi.spyOn(secureStorage, "removeMany").mockImplementation(fail),
  ];
  const sayGoodbye = vi.fn();
  await removeTokenData(sayGoodbye).catch(() => {});
  expect(sayGoodbye).toHaveBeenCalledWith("A");
  for (const mock of failing) mock.mockRestore();
});
