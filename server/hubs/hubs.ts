import { randomUUID } from "node:crypto";
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { WebSocketServer } from "ws";
import type { HubDependencies, Hubs } from "../contracts";
import { handsFree } from "./handsFree";
import { HubConnection, mostBytes, type Room, type ScriptedAnswer } from "./hubConnection";
import { linguistics } from "./linguistics";
import { liveTranscription } from "./liveTranscription";

const rooms = new Map<
  string,
  (connection: HubConnection, deps: HubDependencies, origin: string) => Room
>([
  ["live-transcription", liveTranscription],
  ["hands-free", handsFree],
  ["linguistics", linguistics],
]);

/** A place kept between `negotiate` and the socket. */
interface Place {
  hub: string;
  userId: string;
  organizationId: string | undefined;
  connectionId: string;
  until: number;
}

const placeMs = 60_000;
const mostPlaces = 1000;

const bearerOf = (request: IncomingMessage) =>
  /^Bearer (.+)$/i.exec(request.headers.authorization ?? "")?.[1];

function refuse(socket: Duplex, status: string): void {
  socket.end(`HTTP/1.1 ${status}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`);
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
  let answers: (ScriptedAnswer & { hub: string })[] = [];
  let lastId = 0;

  function answerTo(hub: string, target: string): ScriptedAnswer | undefined {
    const at = answers.findIndex((answer) => answer.hub === hub && answer.target === target);
    return at < 0 ? undefined : answers.splice(at, 1)[0];
  }

  function keepPlace(place: Omit<Place, "until">): string {
    const now = Date.now();
    for (const [token, { until }] of places)
      if (until < now || places.size >= mostPlaces) places.delete(token);
    const token = randomUUID();
    places.set(token, { ...place, until: now + placeMs });
    return token;
  }

  function upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    socket.on("error", () => socket.destroy());
    const address = new URL(`http://hub/${(request.url ?? "").replace(/^\/+/, "")}`);
    const hub = /^\/hubs\/([^/]+)\/?$/i.exec(address.pathname)?.[1]?.toLowerCase() ?? "";
    const room = rooms.get(hub);
    const token = address.searchParams.get("id") ?? "";
    const place = places.get(token);
    if (!room || !place || place.hub !== hub || place.until < Date.now())
      return refuse(socket, "404 Not Found");
    const userId = access.userIdOf(
      bearerOf(request) ?? address.searchParams.get("access_token") ?? undefined,
    );
    if (userId !== place.userId) return refuse(socket, "401 Unauthorized");
    // The organization comes with `negotiate` alone: a browser can't send headers here.
    if (!access.mayTranslate(userId, place.organizationId)) return refuse(socket, "403 Forbidden");
    places.delete(token);
    sockets.handleUpgrade(request, socket, head, (client) => {
      const connection = new HubConnection(client, {
        hub,
        id: place.connectionId,
        log: deps.log,
        answerTo: (target) => answerTo(hub, target),
      });
      connection.room = room(connection, deps, deps.origin(request));
      connections.get(hub)?.add(connection);
      client.on("close", () => connections.get(hub)?.delete(connection));
    });
  }

  return {
    attach(app, server) {
      app.post("/hubs/:hub/negotiate", (request, response, next) => {
        const hub = request.params.hub.toLowerCase();
        if (!rooms.has(hub)) return next();
        const organizationId = request.get("Organization-Id") || undefined;
        const { access_token: inQuery } = request.query;
        const userId = access.userIdOf(
          bearerOf(request) ?? (typeof inQuery === "string" ? inQuery : undefined),
        );
        if (userId === undefined) return void response.status(401).json({});
        if (!access.mayTranslate(userId, organizationId)) return void response.status(403).json({});
        const connectionId = `c${++lastId}`;
        response.json({
          negotiateVersion: 1,
          connectionId,
          connectionToken: keepPlace({ hub, userId, organizationId, connectionId }),
          availableTransports: [{ transport: "WebSockets", transferFormats: ["Text", "Binary"] }],
        });
      });
      server.on("upgrade", (request, socket, head) => {
        try {
          upgrade(request, socket, head);
        } catch {
          refuse(socket, "400 Bad Request");
        }
      });
    },

    send(hub, target, args) {
      for (const connection of connections.get(hub) ?? []) {
        connection.send(target, ...(connection.room?.complete?.(target, args) ?? args));
      }
    },

    answerNext: (hub, answer) => void answers.push({ ...answer, hub }),

    drop(hub) {
      for (const connection of connections.get(hub) ?? []) connection.cut();
    },

    reset() {
      for (const hub of connections.values()) for (const connection of hub) connection.close();
      places.clear();
      answers = [];
    },
  };
}
