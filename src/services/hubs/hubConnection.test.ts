// @vitest-environment jsdom
import { expect, it, vi } from "vitest";
import { setTokenDataInStorage } from "#/services/authTokenHandler";
import { scriptFetch } from "#/testing/scriptedFetch";
import { buildHubConnection, ReconnectPolicy } from "./hubConnection";

it("connects with a new token if the backend refuses one that seems valid", async () => {
  const tokenExpiryDate = "2099-01-01T00:00:00Z";
  await setTokenDataInStorage({ token: "T1", refreshToken: "R", tokenExpiryDate, roles: [] });
  const { sent } = scriptFetch(({ path, headers }) => {
    if (path === "/api/account/refresh")
      return { body: { token: "T2", refreshToken: "R", tokenExpiryDate, roles: [] } };
    if (path !== "/hubs/speech/negotiate") return {};
    // No transports are offered, since the test ends here.
    return headers.Authorization === "Bearer T2"
      ? { body: { connectionId: "c", negotiateVersion: 1, availableTransports: [] } }
      : { status: 401 };
  });
  const connection = await buildHubConnection({ path: "/hubs/speech" });
  await expect(connection.start()).rejects.toThrow("transports");
  expect(sent.map(({ path }) => path)).toEqual([
    "/hubs/speech/negotiate",
    "/api/account/refresh",
    "/hubs/speech/negotiate",
  ]);
});

it("doesn't send the user's token to another host", async () => {
  const tokenExpiryDate = "2099-01-01T00:00:00Z";
  await setTokenDataInStorage({ token: "T1", refreshToken: "R", tokenExpiryDate, roles: [] });
  const { sent } = scriptFetch(({ path }) =>
    path === "/hubs/speech/negotiate"
      ? { body: { url: "https://elsewhere.test/speech", accessToken: "E" } }
      : { status: 401 },
  );
  const connection = await buildHubConnection({ path: "/hubs/speech" });
  await expect(connection.start()).rejects.toThrow("401");
  expect(sent.map(({ path, headers }) => [path, headers.Authorization])).toEqual([
    ["/hubs/speech/negotiate", "Bearer T1"],
    ["/speech/negotiate", "Bearer E"],
  ]);
});

it("reconnects at once, but with growing delays if the connection drops again right away", () => {
  vi.useFakeTimers();
  const policy = new ReconnectPolicy([0, 300, 1000]);
  const lose = (previousRetryCount = 0) =>
    policy.nextRetryDelayInMilliseconds({ previousRetryCount });
  expect([lose(), lose(1)]).toEqual([0, 300]);
  policy.noteReturn();
  vi.advanceTimersByTime(200);
  expect([lose(), lose(1)]).toEqual([1000, null]);
  policy.noteReturn();
  vi.advanceTimersByTime(20_000);
  expect(lose()).toBe(0);
  vi.useRealTimers();
});
