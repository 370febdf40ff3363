// @vitest-environment jsdom
import { beforeEach, describe, expect, it, vi } from "vitest";
import { storage } from "#/platform/storage";
import {
  AuthTokenHandler,
  endStoredSession,
  getStoredTokenData,
  REFRESH_TOKEN,
  ROLES,
  setTokenDataInStorage,
  TOKEN,
} from "#/services/authTokenHandler";
import { callLmrApi } from "#/services/backendClient";
import { scriptFetch, type SentRequest } from "#/testing/scriptedFetch";
import { signOut } from "#/state/signOut";

const inMs = (ms: number) => new Date(Date.now() + ms).toISOString();
const renewed = {
  token: "T2",
  refreshToken: "R",
  tokenExpiryDate: inMs(3_600_000),
  roles: ["AppUser"],
};
const storeSignIn = (token: string, refreshToken: string, ms: number) =>
  setTokenDataInStorage({ token, refreshToken, tokenExpiryDate: inMs(ms), roles: [] });
const isRefresh = ({ path }: SentRequest) => path === "/api/account/refresh";
const isFarewell = ({ path }: SentRequest) => path === "/api/Account/Logout";
const refused = signOut("verifyLoginError");

const dispatch = vi.fn();

/** Also waits for the request of the sign-out, which would otherwise arrive during the next test. */
async function endSession(sent: SentRequest[]): Promise<void> {
  await endStoredSession();
  await vi.waitFor(() => expect(sent.some(isFarewell)).toBe(true));
}

beforeEach(async () => {
  dispatch.mockReset();
  Object.assign(globalThis, { store: { dispatch } });
  scriptFetch(() => ({}));
  await storeSignIn("T1", "R", 10_000);
});

describe("a token that is about to expire", () => {
  it("is renewed once for all requests", async () => {
    const { sent } = scriptFetch((request) => (isRefresh(request) ? { body: renewed } : {}));
    await Promise.all(
      Array.from({ length: 10 }, () => callLmrApi("http://localhost:3000/api/icon/app")),
    );
    const [refreshes, others] = [
      sent.filter(isRefresh),
      sent.filter((request) => !isRefresh(request)),
    ];
    expect(refreshes).toHaveLength(1);
    expect(refreshes[0]).toMatchObject({ body: { token: "T1", refreshToken: "R" } });
    expect(refreshes[0]?.headers).not.toHaveProperty("Authorization");
    expect(others.map(({ headers }) => headers.Authorization)).toEqual(Array(10).fill("Bearer T2"));
    expect(await storage.getItem(ROLES)).toBe('["AppUser"]');
  });

  it("signs out at once when the backend refuses it", async () => {
    const { sent } = scriptFetch(() => ({ status: 401 }));
    expect(await AuthTokenHandler.getToken()).toBeNull();
    expect(sent).toHaveLength(1);
    expect(dispatch.mock.calls).toEqual([[refused]]);
  });

  it("can be renewed later if a renewal has failed", async () => {
    scriptFetch(() => ({ status: 401 }));
    dispatch.mockImplementationOnce(() => {
      throw new Error("A listener failed");
    });
    expect(await AuthTokenHandler.refreshToken()).toBe(false);
    scriptFetch(() => ({ body: renewed }));
    expect(await AuthTokenHandler.getToken()).toBe("T2");
  });

  it("is requested three times, then after a pause, and the session stays", async () => {
    const { sent } = scriptFetch(() => ({ status: 500 }));
    expect(await AuthTokenHandler.getToken()).toBeNull();
    expect(sent).toHaveLength(3);
    expect(dispatch).not.toHaveBeenCalled();
    expect(await AuthTokenHandler.getToken()).toBeNull();
    expect(sent).toHaveLength(3);
    expect(await AuthTokenHandler.refreshToken()).toBe(false);
    expect(sent).toHaveLength(6);
  });

  it("keeps the session while there is no network", async () => {
    scriptFetch(() => ({})).network.isOnline = false;
    expect(await AuthTokenHandler.getToken()).toBeNull();
    expect(dispatch).not.toHaveBeenCalled();
    expect(await storage.getItem(REFRESH_TOKEN)).toBe("R");
  });
});

describe("a token that the backend refuses although it seems valid", () => {
  const address = "http://localhost:3000/api/account/changePassword";
  const tokenOf = ({ headers }: SentRequest) => headers.Authorization?.slice("Bearer ".length);
  beforeEach(() => storeSignIn("T1", "R", 7_200_000));

  it("is renewed once for all requests, which are repeated once", async () => {
    const { sent } = scriptFetch((request) => {
      if (isRefresh(request)) return { body: renewed };
      return { status: tokenOf(request) === "T2" ? 204 : 401 };
    });
    const change = () => callLmrApi(address, { method: "POST", data: { newPassword: "N" } });
    const answers = await Promise.all([change(), change(), change()]);
    expect(answers.map(({ status }) => status)).toEqual([204, 204, 204]);
    expect(sent.filter(isRefresh)).toHaveLength(1);
    expect(sent.filter((request) => tokenOf(request) === "T2")).toMatchObject(
      Array(3).fill({ method: "POST", body: { newPassword: "N" } }),
    );
  });

  it("doesn't count as a refused request if the renewal fails", async () => {
    scriptFetch((request) => ({ status: isRefresh(request) ? 503 : 401 }));
    await expect(callLmrApi(address)).rejects.toThrow("couldn't be renewed");
  });

  it("is told apart from a refusal of the request itself", async () => {
    const { sent } = scriptFetch((request) =>
      isRefresh(request) ? { body: renewed } : { status: 401 },
    );
    expect((await callLmrApi(address)).status).toBe(401);
    expect(sent).toHaveLength(3);

    // A password is sent once, with a new token, so that a 401 means a wrong password.
    sent.length = 0;
    expect((await callLmrApi(address, { renewsTokenFirst: true })).status).toBe(401);
    expect(sent.map((request) => isRefresh(request) || tokenOf(request))).toEqual([true, "T2"]);
  });

  it("doesn't repeat requests in the next user's session", async () => {
    const { sent } = scriptFetch(async (request) => {
      if (tokenOf(request) === "T1") await storeSignIn("N", "NR", 60_000);
      return { status: 401 };
    });
    expect((await callLmrApi(address)).status).toBe(401);
    expect(sent).toHaveLength(1);
  });
});

describe("a running renewal", () => {
  /** Starts a renewal whose response is held back. */
  async function renewSlowly(answer: { status?: number; body?: unknown }) {
    let respond = () => {};
    const held = new Promise<void>((resolve) => {
      respond = resolve;
    });
    const { sent } = scriptFetch(async (request) => {
      if (!isRefresh(request)) return { status: 204 };
      await held;
      return answer;
    });
    const token = AuthTokenHandler.getToken();
    await vi.waitFor(() => expect(sent.some(isRefresh)).toBe(true));
    return { sent, token, respond };
  }

  it("restores nothing after a sign-out, which is sent with the old token", async () => {
    const { sent, token, respond } = await renewSlowly({ body: renewed });
    await endSession(sent);
    respond();
    expect(await token).toBeNull();
    expect(await getStoredTokenData()).toEqual({
      token: null,
      refreshToken: null,
      tokenExpiryDate: null,
    });
    expect(sent.filter(isRefresh)).toHaveLength(1);
    expect(sent.find(isFarewell)?.headers.Authorization).toBe("Bearer T1");
  });

  it("that begins during a sign-out doesn't report a refused session", async () => {
    const { sent } = scriptFetch(() => ({ status: 401 }));
    await Promise.all([endSession(sent), AuthTokenHandler.getToken()]);
    expect(dispatch).not.toHaveBeenCalled();
  });

  it.each([{ body: renewed }, { status: 401 }])(
    "does nothing to a newer session (%o)",
    async (answer) => {
      const { sent, token, respond } = await renewSlowly(answer);
      await endSession(sent);
      await storeSignIn("N", "NR", 60_000);
      respond();
      await token;
      expect(await storage.getItem(TOKEN)).toBe("N");
      expect(await AuthTokenHandler.getToken()).toBe("N");
      expect(dispatch).not.toHaveBeenCalled();
    },
  );
});
