/*
 * Serves the named hubs over WebSocket or long polling. A client first posts to `negotiate`, which
 * checks the caller and files a place under a fresh token. The WebSocket upgrade or the first poll
 * then hands that token back, and `connect` turns the place into a connection with a room of its
 * own. Places, open connections, scripted answers and the current ways live in the closure of
 * `createHubs`, so the routes and the returned controls work on the same state.
 */
import { randomUUID } from "node:crypto";
import { type IncomingMessage, STATUS_CODES } from "node:http";
import type { Duplex } from "node:stream";
import type { Express, Request } from "express";
import { WebSocketServer } from "ws";
import type { HubDependencies, Hubs } from "../contracts";
import { Refusal } from "../http/refusal";
import { Elsewhere } from "./Elsewhere";
import { handsFree } from "./handsFree";
import {
  HubConnection,
  type Line,
  mostBytes,
  type Room,
  type ScriptedAnswer,
} from "./hubConnection";
import { linguistics } from "./linguistics";
import { liveTranscription } from "./liveTranscription";
import { PolledLine } from "./PolledLine";
import { hubWays, type HubWays } from "./ways";

/**
 * Keys must be lower case, because the hub name from a URL is lowered before it is looked up here.
 * They also decide which hubs can be negotiated and which get a set of connections.
 */
const rooms = new Map<
  string,
  (connection: HubConnection, deps: HubDependencies, origin: string) => Room
>([
  ["live-transcription", liveTranscription],
  ["hands-free", handsFree],
  ["linguistics", linguistics],
]);

interface Caller {
  userId: string;
  organizationId: string | undefined;
}
/** A connection that was negotiated, but isn't open yet. */
interface Place extends Caller {
  hub: string;
  connectionId: string;
  ways: HubWays;
  until: number;
}

const placeMs = 60_000;
const mostPlaces = 1000;

const bearerOf = (request: IncomingMessage) =>
  /^Bearer (.+)$/i.exec(request.headers.authorization ?? "")?.[1];

/**
 * The host is a filler that lets `URL` parse a bare path. Leading slashes collapse into one, so
 * `//hubs/x?id=1` gives the path `/hubs/x`.
 */
const addressOf = (request: IncomingMessage) =>
  new URL(`http://hub/${(request.url ?? "").replace(/^\/+/, "")}`);

/**
 * An upgrade comes with a bare socket and no response object, so the refusal is written out as raw
 * HTTP.
 */
function refuse(socket: Duplex, status: number): void {
  socket.end(
    `HTTP/1.1 ${status} ${STATUS_CODES[status]}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`,
  );
}

export function createHubs(deps: HubDependencies): Hubs {
  const { access } = deps;
  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: mostBytes,
    perMessageDeflate: false,
  });
  const places = new Map<string, Place>();
  const connections = new Map([...rooms.keys()].map((hub) => [hub, new Set<HubConnection>()]));
  const polledLines = new Map<string, PolledLine>();
  let answers: (ScriptedAnswer & { hub: string })[] = [];
  // `behave` and `reset` assign another set instead of changing this one, so a place keeps the
  // ways it was negotiated with.
  let ways: HubWays = new Set();
  const elsewhere = new Elsewhere<Caller>();
  let lastId = 0;

  // Takes the oldest matching answer out of the queue, so each is used once. With two queued for
  // one target, the first call gets the earlier, the second the later, and a third gets undefined.
  function answerTo(hub: string, target: string): ScriptedAnswer | undefined {
    const at = answers.findIndex((answer) => answer.hub === hub && answer.target === target);
    return at < 0 ? undefined : answers.splice(at, 1)[0];
  }

  function keepPlace(place: Omit<Place, "until">): string {
    const now = Date.now();
    // A Map iterates in insertion order, so a full map loses its oldest places first. With 1000
    // unexpired places, one is deleted, the size drops to 999 and the rest stay.
    for (const [token, { until }] of places)
      if (until < now || places.size >= mostPlaces) places.delete(token);
    const token = randomUUID();
    places.set(token, { ...place, until: now + placeMs });
    return token;
  }

  function callerOf(request: IncomingMessage, query: URLSearchParams): Caller | undefined {
    const token = bearerOf(request) ?? query.get("access_token") ?? undefined;
    if (elsewhere.hasReceived(request)) return elsewhere.guestWith(token);
    const userId = access.userIdOf(token);
    // A missing or empty header both end up as undefined, so no caller has an empty organization
    // id.
    const organizationId = String(request.headers["organization-id"] ?? "") || undefined;
    return userId === undefined ? undefined : { userId, organizationId };
  }

  /** Returns what the client has negotiated. It can only be used once. */
  function takePlace(request: IncomingMessage, hub: string, query: URLSearchParams): Place {
    const token = query.get("id") ?? "";
    const place = places.get(token);
    // A token of another hub gets the same answer as one that is unknown or has expired.
    if (!place || place.hub !== hub || place.until < Date.now()) throw new Refusal(404);
    const userId = callerOf(request, query)?.userId;
    if (userId !== place.userId) throw new Refusal(401);
    // The organization is only known from `negotiate`, since browsers can't send headers with a WebSocket.
    if (!access.mayTranslate(userId, place.organizationId)) throw new Refusal(403);
    // The token is used up after all checks have passed, so a refused attempt leaves the place
    // usable until it expires.
    places.delete(token);
    return place;
  }

  function connect(line: Line, { hub, connectionId, ways }: Place, request: IncomingMessage): void {
    const connection = new HubConnection(line, {
      hub,
      id: connectionId,
      log: deps.log,
      ways,
      answerTo: (target) => answerTo(hub, target),
    });
    connection.room = rooms.get(hub)?.(connection, deps, deps.origin(request));
    connections.get(hub)?.add(connection);
    // Without this, `send` and `drop` would go on addressing connections whose line has closed.
    line.on("close", () => connections.get(hub)?.delete(connection));
  }

  function upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    // Comes first because a socket error without a listener would be thrown and could end the
    // process.
    socket.on("error", () => socket.destroy());
    const { pathname, searchParams } = addressOf(request);
    // A path that doesn't match gives an empty hub name. No place is filed under it, so
    // `takePlace` refuses with 404.
    const hub = /^\/hubs\/([^/]+)\/?$/i.exec(pathname)?.[1]?.toLowerCase() ?? "";
    const place = takePlace(request, hub, searchParams);
    sockets.handleUpgrade(request, socket, head, (client) => connect(client, place, request));
  }

  /** Serves long polling, which replaces a missing WebSocket. */
  function poll(app: Express): void {
    const lineOf = (request: Request) => {
      const line = polledLines.get(addressOf(request).searchParams.get("id") ?? "");
      if (!line) throw new Refusal(404);
      return line;
    };
    app.get("/hubs/:hub", (request, response) => {
      const { searchParams } = addressOf(request);
      const id = searchParams.get("id") ?? "";
      const known = polledLines.get(id);
      // Later polls find the line by its token and skip `takePlace`, which would refuse them since
      // the first poll has used up the place.
      if (known) return known.wait(response, false);
      const place = takePlace(request, request.params.hub.toLowerCase(), searchParams);
      const line = new PolledLine();
      polledLines.set(id, line);
      line.on("close", () => polledLines.delete(id));
      connect(line, place, request);
      line.wait(response, true);
    });
    app.post("/hubs/:hub", (request, response) => {
      lineOf(request).emit("message", Buffer.from(String(request.body)));
      response.end();
    });
    app.delete("/hubs/:hub", (request, response) => {
      lineOf(request).close();
      response.status(202).end();
    });
  }

  return {
    attach(app, server) {
      app.post("/hubs/:hub/negotiate", async (request, response, next) => {
        const hub = request.params.hub.toLowerCase();
        if (!rooms.has(hub)) return next();
        const caller = callerOf(request, addressOf(request).searchParams);
        if (!caller) return void response.status(401).json({});
        if (!access.mayTranslate(caller.userId, caller.organizationId))
          return void response.status(403).json({});
        // The first negotiation is answered with another address and a token. The client
        // negotiates again there, `hasReceived` is then true, and this second request gets a
        // place.
        if (ways.has("leadsElsewhere") && !elsewhere.hasReceived(request)) {
          const { origin, accessToken } = await elsewhere.invite(server, caller);
          return void response.json({ url: `${origin}/hubs/${hub}`, accessToken });
        }
        // `reset` leaves the counter alone, so ids don't repeat within one `createHubs`.
        const connectionId = `c${++lastId}`;
        const transport = ways.has("hasNoWebSocket") ? "LongPolling" : "WebSockets";
        response.json({
          negotiateVersion: 1,
          connectionId,
          connectionToken: keepPlace({ hub, ...caller, connectionId, ways }),
          availableTransports: [{ transport, transferFormats: ["Text", "Binary"] }],
        });
      });
      poll(app);
      server.on("upgrade", (request, socket, head) => {
        try {
          upgrade(request, socket, head);
        } catch (error) {
          // A `Refusal` carries its own status. Other errors thrown during the upgrade, such as an
          // address that can't be parsed, become 400.
          refuse(socket, error instanceof Refusal ? error.status : 400);
        }
      });
    },

    behave(names) {
      ways = hubWays(names);
    },

    send(hub, target, args) {
      for (const connection of connections.get(hub) ?? []) {
        // `complete` runs per connection because a room fills in details of its own session, so
        // two clients can receive different arguments.
        connection.send(target, ...(connection.room?.complete?.(target, args) ?? args));
      }
    },

    answerNext: (hub, answer) => void answers.push({ ...answer, hub }),

    drop(hub) {
      for (const connection of connections.get(hub) ?? []) connection.cut();
    },

    reset() {
      // Closing can delete a connection from the very set being iterated, which a Set allows
      // without skipping the others.
      for (const hub of connections.values()) for (const connection of hub) connection.close();
      places.clear();
      answers = [];
      ways = new Set();
      elsewhere.close();
    },
  };
}
