import { network } from "#/platform/network";
import { AuthTokenHandler, getRefreshTokenFromStorage } from "#/services/authTokenHandler";
import { isOnline } from "#/services/backendClient";
import type { UserInfo } from "#/services/records";
import { checkStoredUser } from "./fetchUserInfo";

const OFFLINE_QUESTION_MS = 4000;
/** A backend can be silent on a good network, and somebody with a patient in front of them can't wait for it. */
const LONGEST_SILENCE_MS = 7500;
const RETRY_MS = 30_000;

/**
 * Waits for a request, but not for one that went out into a dead network: those can stay open for minutes.
 * The network is asked whenever the answer takes long. A longer silence counts as offline too.
 */
export async function unlessOffline<T>(
  request: Promise<T>,
  longestWaitMs = LONGEST_SILENCE_MS,
): Promise<T | "offline"> {
  const begunAt = Date.now();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;
  const offline = new Promise<"offline">((resolve) => {
    const ask = () => {
      timer = setTimeout(async () => {
        const mayWait =
          Date.now() - begunAt < longestWaitMs && (await isOnline().catch(() => true));
        if (isOver) return;
        if (mayWait) ask();
        else resolve("offline");
      }, OFFLINE_QUESTION_MS);
    };
    ask();
  });
  try {
    return await Promise.race([request, offline]);
  } finally {
    isOver = true;
    clearTimeout(timer);
  }
}

interface Verdict {
  onConfirmed: (user: UserInfo) => void;
  onRefused: () => void;
}

/**
 * Checks a session that was taken on trust as soon as there is a network. Only an answer decides: a connection
 * that breaks off again must not throw anybody out in the middle of a conversation.
 */
export function checkOnceOnline({ onConfirmed, onRefused }: Verdict): () => void {
  let isOver = false;
  let isChecking = false;
  const session = getRefreshTokenFromStorage();

  const end = () => {
    isOver = true;
    clearInterval(timer);
    unsubscribe();
  };
  const check = async () => {
    if (isChecking || isOver) return;
    isChecking = true;
    // A token that couldn't be renewed just now says nothing about the session.
    const outcome = (await AuthTokenHandler.getToken()) ? await checkStoredUser() : "undecided";
    const isSameSession = (await session) === (await getRefreshTokenFromStorage());
    isChecking = false;
    if (isOver) return;
    if (!isSameSession) {
      // Signed out, or in again, by hand.
      end();
    } else if (outcome !== "undecided") {
      end();
      if (outcome === "refused") onRefused();
      else onConfirmed(outcome);
    }
  };
  const timer = setInterval(() => void check(), RETRY_MS);
  const unsubscribe = network.subscribe(({ isInternetReachable }) => {
    if (isInternetReachable) void check();
  });
  return end;
}
