import type { HttpRequest, HttpResponse, RetryContext } from "@microsoft/signalr";
import { AuthTokenHandler } from "#/services/authTokenHandler";
import { EnvironmentConfig } from "#/services/environment";
import type { Id } from "#/services/records";

/** The part of the hub package's connection that the app uses. */
export interface HubConnection {
  readonly state: string;
  start(): Promise<void>;
  stop(): Promise<void>;
  /** Sends without waiting for an answer. */
  send(method: string, ...args: unknown[]): Promise<void>;
  invoke(method: string, ...args: unknown[]): Promise<unknown>;
  on(event: string, handler: HubEventHandler): void;
  off(event: string, handler: HubEventHandler): void;
  onclose(listener: (error?: Error) => void): void;
  onreconnecting(listener: (error?: Error) => void): void;
  onreconnected(listener: (connectionId?: string) => void): void;
}
// oxlint-disable-next-line typescript/no-explicit-any -- each event has a payload of its own
export type HubEventHandler = (payload: any) => void;

interface HubAddress {
  /** Such as "/hubs/hands-free". */
  path: string;
  /** Delays before each attempt to reconnect. Undefined if a lost connection stays closed. */
  reconnectDelaysMs?: number[];
}

const NEGOTIATION_LIMIT_MS = 10_000;
/** A connection that lasted longer restarts the schedule of delays. */
const STEADY_MS = 3000;

async function getAuthToken(): Promise<string> {
  const token = await AuthTokenHandler.getToken();
  if (!token) throw new Error("auth token not found");
  return token;
}

/**
 * Renews a refused token once, as for all other requests. If the backend redirects to another host, that host has its
 * own token, and the user's isn't sent there.
 */
async function createHttpClient() {
  const { DefaultHttpClient, NullLogger } = await import("@microsoft/signalr");
  return new (class extends DefaultHttpClient {
    override async send(request: HttpRequest): Promise<HttpResponse> {
      const response = await super.send(request);
      const isOurs = request.url?.startsWith(`${EnvironmentConfig.API_BASE_URL}/`);
      if (response.statusCode !== 401 || !isOurs || !(await AuthTokenHandler.refreshToken()))
        return response;
      const Authorization = `Bearer ${await getAuthToken()}`;
      return super.send({ ...request, headers: { ...request.headers, Authorization } });
    }
  })(NullLogger.instance);
}

/** Reconnect delays. A connection that drops right after opening continues the schedule instead of restarting it. */
export class ReconnectPolicy {
  #step = 0;
  #cameBackAt = -Infinity;

  constructor(private readonly delaysMs: number[]) {}

  noteReturn = () => {
    this.#cameBackAt = Date.now();
  };

  nextRetryDelayInMilliseconds({
    previousRetryCount,
  }: Pick<RetryContext, "previousRetryCount">): number | null {
    const wasSteady = previousRetryCount === 0 && Date.now() - this.#cameBackAt > STEADY_MS;
    this.#step = wasSteady ? 0 : this.#step + 1;
    return this.delaysMs[this.#step] ?? null;
  }
}

/** Creates a connection without starting it. Each attempt to connect uses a valid token. */
export async function buildHubConnection(
  { path, reconnectDelaysMs }: HubAddress,
  organizationId?: Id,
): Promise<HubConnection> {
  const { HubConnectionBuilder, LogLevel } = await import("@microsoft/signalr");
  const builder = new HubConnectionBuilder()
    .withUrl(EnvironmentConfig.API_BASE_URL + path, {
      accessTokenFactory: getAuthToken,
      httpClient: await createHttpClient(),
      headers: { "Organization-Id": String(organizationId ?? "") },
      timeout: NEGOTIATION_LIMIT_MS,
    })
    // The package's log would contain tokens and patients' words.
    .configureLogging(LogLevel.None);
  if (!reconnectDelaysMs) return builder.build();
  const policy = new ReconnectPolicy(reconnectDelaysMs);
  const connection = builder.withAutomaticReconnect(policy).build();
  connection.onreconnected(policy.noteReturn);
  return connection;
}
