import { network } from "#/platform/network";
import { outlets, unharmed } from "#/services/telemetry/outlets";

function connectionName(): string {
  const { type, cellularGeneration } = network.current();
  return (type === "cellular" && cellularGeneration) || type || "unknown";
}

/** Measures the duration of a request. Leaves out the query, which may contain typed text. */
export function startHttpMetric(address: string, method: string) {
  const startedAt = performance.now();
  const connection = connectionName();
  return {
    stop(response: Response): void {
      void unharmed(() =>
        outlets.performance.recordRequest({
          address: address.split("?", 1)[0] ?? "",
          method,
          connection,
          responseCode: response.status,
          contentType: response.headers.get("Content-Type"),
          payloadSize: Number(response.headers.get("Content-Length")) || 0,
          durationMs: performance.now() - startedAt,
        }),
      );
    },
  };
}
