import { readDate, type ReadRecord } from "./answerReaders";
import type { SessionTokens } from "./tokenStorage";

/** What a sign-in and a renewal bring. Without all of it there is no session. */
export const readTokens: ReadRecord<SessionTokens> = (record) => {
  const { token, refreshToken, roles = [] } = record;
  const tokenExpiryDate = readDate(record.tokenExpiryDate);
  return token && refreshToken && tokenExpiryDate
    ? { token, refreshToken, tokenExpiryDate, roles }
    : undefined;
};
