import { readDate, type ReadRecord } from "./answerReaders";
import type { SessionTokens } from "./tokenStorage";

/** Reads the tokens of a sign-in or a renewal. All of them are required. */
export const readTokens: ReadRecord<SessionTokens> = (record) => {
  const { token, refreshToken, roles = [] } = record;
  const tokenExpiryDate = readDate(record.tokenExpiryDate);
  return token && refreshToken && tokenExpiryDate
    ? { token, refreshToken, tokenExpiryDate, roles }
    : undefined;
};
