import * as ExpoCrypto from "expo-crypto";
import type { Crypto } from "./types";

export const sha256 = ((text) =>
  ExpoCrypto.digestStringAsync(
    ExpoCrypto.CryptoDigestAlgorithm.SHA256,
    text,
  )) satisfies Crypto["sha256"];

export const randomId = (() => ExpoCrypto.randomUUID()) satisfies Crypto["randomId"];

export const randomBytes = ((count) =>
  ExpoCrypto.getRandomBytes(count)) satisfies Crypto["randomBytes"];
