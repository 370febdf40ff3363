import { randomId } from "#/platform/crypto";
import { getStore } from "#/state/storeHandle";
import { codeOf, localExecutionError } from "../contract/LinguisticExecutionError";
import {
  modelLoadingClosed,
  modelLoadingFailed,
  modelLoadingReady,
  modelLoadingStarted,
} from "./modelLoadingSection";

export interface ModelLoadingHandle {
  ready(): void;
  fail(error?: unknown): void;
  close(): void;
}

/** Keeps the state of loading models in the store, for the screens that show it. */
export const modelLoading = {
  begin(adapter: string): ModelLoadingHandle {
    const { dispatch } = getStore();
    const payload = { adapter, task: randomId() };
    dispatch(modelLoadingStarted(payload));
    return {
      ready: () => void dispatch(modelLoadingReady(payload)),
      fail: (error = new Error("offline_modelLoadFailed")) =>
        void dispatch(modelLoadingFailed({ ...payload, errorCode: errorCodeOf(error) })),
      close: () => void dispatch(modelLoadingClosed(payload)),
    };
  },
};

function errorCodeOf(error: unknown): string {
  const code = codeOf(error);
  return /^offline_[a-z]+$/i.test(code) ? code : localExecutionError(error).message;
}
