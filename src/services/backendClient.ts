import { ApiEndpoints } from "#/services/apiEndpoints";
import { sendWithToken } from "#/services/authTokenHandler";
import { type BackendRequest, Methods, sendBackendRequest } from "#/services/backendRequest";

export {
  getApiHeaderHashToken,
  getBackendHeaders,
  isOnline,
  Methods,
} from "#/services/backendRequest";

export interface ApiRequestOptions extends BackendRequest {
  logAsEvent?: boolean;
  /** Sends no token, and waits for none. */
  skipAuth?: boolean;
}

/**
 * Sends a request to the backend and gives the answer, whatever its status. Fails when nothing came back, or
 * nothing but that the token no longer holds and none could be had now.
 * Whoever wants a checked value uses `askBackend`.
 */
export function callLmrApi(address: string, options: ApiRequestOptions = {}): Promise<Response> {
  if (options.skipAuth) return sendBackendRequest(address, options);
  return sendWithToken((token) => sendBackendRequest(address, options, token));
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
