import { clock, orNothingAfter } from "#/platform/scheduling/clock";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { AuthTokenHandler, sendWithNewToken, sendWithToken } from "#/services/authTokenHandler";
import { type BackendRequest, Methods, sendBackendRequest } from "#/services/backendRequest";

export { getApiHeaderHashToken, isOnline, Methods } from "#/services/backendRequest";

export interface ApiRequestOptions extends BackendRequest {
  logAsEvent?: boolean;
  /** Sends the request without a token, and doesn't wait for one. */
  skipAuth?: boolean;
  /** For requests that need no sign-in: sends the token only if it is available at once. Called if it isn't. */
  onNoToken?: () => void;
  /**
   * For requests whose 401 can have another reason than the token, such as a wrong password. They are sent once, with a
   * new token.
   */
  renewsTokenFirst?: boolean;
}

const TOKEN_WAIT_MS = 300;

async function sendToAll(
  address: string,
  options: ApiRequestOptions,
  onNoToken: () => void,
): Promise<Response> {
  const asking = AuthTokenHandler.getToken().catch(() => null);
  const token = await orNothingAfter(clock, TOKEN_WAIT_MS, asking);
  const answer = token ? await sendBackendRequest(address, options, token) : undefined;
  if (answer && answer.status !== 401) return answer;
  onNoToken();
  return sendBackendRequest(address, options);
}

/**
 * Sends a request to the backend and gives the response, with any status. Rejects if there was no response, or if the
 * token has expired and can't be renewed now. `askBackend` also checks the value.
 */
export function callLmrApi(address: string, options: ApiRequestOptions = {}): Promise<Response> {
  if (options.skipAuth) return sendBackendRequest(address, options);
  if (options.onNoToken) return sendToAll(address, options, options.onNoToken);
  const send = (token: string | null) => sendBackendRequest(address, options, token);
  return options.renewsTokenFirst ? sendWithNewToken(send) : sendWithToken(send);
}

interface TranslationEvent {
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
