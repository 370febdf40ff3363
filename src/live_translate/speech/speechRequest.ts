import type { BackendRequest } from "#/services/backendRequest";
import type { StreamingTtsRequest } from "./StreamingTtsRequest";

/** How the backend is asked for speech, at whichever address. */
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

/** The address that gives whole speeches wants to know nothing of the device. */
export function describeWholeSpeech(request: StreamingTtsRequest): BackendRequest {
  const described = describeSpeech(request);
  return {
    ...described,
    additionalHeaders: { ...described.additionalHeaders, "Device-Key": undefined },
  };
}
