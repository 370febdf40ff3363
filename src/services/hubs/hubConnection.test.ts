// @vitest-environment jsdom
import { expect, it } from "vitest";
import { setTokenDataInStorage } from "#/services/authTokenHandler";
import { scriptFetch } from "#/testing/scriptedFetch";
import { buildHubConnection } from "./hubConnection";

it("connects with a new token when the backend refuses one that the device holds for valid", async () => {
  const tokenExpiryDate = "2099-01-01T00:00:00Z";
  await setTokenDataInStorage({ token: "T1", refreshToken: "R", tokenExpiryDate, roles: [] });
  const { sent } = scriptFetch(({ path, headers }) => {
    if (path === "/api/account/refresh")
      return { body: { token: "T2", refreshToken: "R", tokenExpiryDate, roles: [] } };
    if (path !== "/hubs/speech/negotiate") return {};
    // Without a way to go on: what follows is the hub package's own matter.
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
