import { useCallback } from "react";
import type { LoginSource } from "#/account/session/LoginSource";
import {
  type LoginOutcome,
  useHandleLoginResponse,
} from "#/account/session/useHandleLoginResponse";
import { useLeaveSignal } from "#/account/signIn/useLeaveSignal";
import { useAppDispatch } from "#/state/storeAccess";
import { setShowLoadingOverlay } from "#/state/uiSection";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";

interface SsoReply {
  isNewUser?: boolean;
}

/**
 * Trades an identity provider's token for a session, behind the loading overlay. Rejects when the backend
 * can't be reached or its answer can't be read.
 */
export function useCompleteSso() {
  const dispatch = useAppDispatch();
  const handleLoginResponse = useHandleLoginResponse();
  const leaveSignal = useLeaveSignal();
  return useCallback(
    async (
      source: LoginSource,
      request: () => Promise<Response>,
      onNewUser?: () => void,
    ): Promise<LoginOutcome> => {
      const signal = leaveSignal();
      // The provider's window can outlive the screen that opened it, and even the next sign-in.
      if (signal.aborted) return { isError: false };
      const complete = async () => {
        const response = await request();
        if (response.ok) {
          const reply = (await response.clone().json()) as SsoReply | null;
          if (reply?.isNewUser === true) {
            amplitudeLogger.logRegister(source);
            onNewUser?.();
          }
        }
        return handleLoginResponse(response, source, { signal });
      };
      dispatch(setShowLoadingOverlay(true));
      return complete().finally(() => dispatch(setShowLoadingOverlay(false)));
    },
    [dispatch, handleLoginResponse, leaveSignal],
  );
}
