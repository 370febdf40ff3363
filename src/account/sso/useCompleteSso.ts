import { useCallback } from "react";
import { type LoginOutcome, openSession, type SignInRequest } from "#/account/session/openSession";
import { useLeaveSignal } from "#/account/signIn/useLeaveSignal";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { coverScreen } from "#/state/coverScreen";

/** Trades an identity provider's token for a session, behind the loading overlay. */
export function useCompleteSso() {
  const leaveSignal = useLeaveSignal();
  return useCallback(
    async (request: SignInRequest, onNewUser?: () => void): Promise<LoginOutcome> => {
      const signal = leaveSignal();
      // The provider's window can stay open longer than the screen that opened it.
      if (signal.aborted) return { isError: false };
      const register = () => {
        amplitudeLogger.logRegister(request.source);
        onNewUser?.();
      };
      return openSession(request, { signal, onNewUser: register }).finally(coverScreen());
    },
    [leaveSignal],
  );
}
