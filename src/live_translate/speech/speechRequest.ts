import type { BackendRequest } from "#/services/backendRequest";
import type { StreamingTtsRequest } from "./StreamingTtsRequest";

/** The speech request, the same for both endpoints. */
export const describeSpeech = ({
  text,
  cultureCode,
  organizationId,
  clientSessionId,
  suppressTrailingSilence = false,
}: StreamingTtsRequest): BackendRequest => ({
  method: "POST",
  data: { text, cultureCode, suppressTrailingSilence },
  organizationId,
  additionalHeaders: { "Live-Translate-Client-Session-Id": clientSessionId ?? "" },
});

/** The endpoint for whole speeches takes no device key. */
export function describeWholeSpeech(request: StreamingTtsRequest): BackendRequest {
  const described = describeSpeech(request);
  return {
    ...described,
    additionalHeaders: { ...described.additionalHeaders, "Device-Key": undefined },
  };
}
