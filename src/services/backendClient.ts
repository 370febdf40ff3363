import { clock, orNothingAfter } from "#/platform/scheduling/clock";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { AuthTokenHandler, sendWithNewToken, sendWithToken } from "#/services/authTokenHandler";
import { type BackendRequest, Methods, sendBackendRequest } from "#/services/backendRequest";

export { getApiHeaderHashToken, isOnline, Methods } from "#/services/backendRequest";

export interface ApiRequestOptions extends BackendRequest {
  logAsEvent?: boolean;
  /** Sends no token, and waits for none. */
  skipAuth?: boolean;
  /** For what is open to everybody: the token goes along where it is there within a moment. Told when it isn't. */
  onNoToken?: () => void;
  /**
   * For requests whose 401 can have a reason of its own, such as a wrong password: they go out once, with a token
   * renewed for them.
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
 * Sends a request to the backend and gives the answer, whatever its status. Fails when nothing came back, or
 * nothing but that the token no longer holds and none could be had now.
 * `askBackend` also checks the value.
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
