import { ApiEndpoints } from "#/services/apiEndpoints";
import { AuthTokenHandler } from "#/services/authTokenHandler";
import { type BackendRequest, Methods, sendBackendRequest } from "#/services/backendRequest";

export { getApiHeaderHashToken, isOnline, Methods } from "#/services/backendRequest";

export interface ApiRequestOptions extends BackendRequest {
  logAsEvent?: boolean;
  /** Sends no token, and waits for none. */
  skipAuth?: boolean;
}

/** Sends a request to the backend and gives the answer, whatever its status. Fails only when nothing came back. */
export function callLmrApi(address: string, options: ApiRequestOptions = {}): Promise<Response> {
  return sendBackendRequest(
    address,
    options,
    options.skipAuth ? undefined : () => AuthTokenHandler.getToken(),
  );
}

export interface TranslationEvent {
  labelId: number;
  sourceLanguageId: number;
  targetLanguageId: number;
}

/** Tells the backend that a phrase was opened. */
export function addTranslationEvent({
  labelId,
  ...languages
}: TranslationEvent): Promise<Response> {
  return callLmrApi(ApiEndpoints.translationEvent(labelId), {
    method: Methods.POST,
    data: languages,
  });
}
