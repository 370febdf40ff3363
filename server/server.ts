/*
 * Builds the server from its parts and runs it on both loopback addresses. Starting creates the
 * state and the services around it, collects them in one backend object, and hands that to the
 * groups of endpoints. Express runs handlers in the order they are added, so the order in
 * startServer decides which requests are logged, need a signature or end as a page of the web app.
 * Closing saves the sessions, resets the hubs and then ends all connections.
 */
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { type Server, createServer } from "node:http";
import {
  type AddressInfo,
  type Server as SocketServer,
  type Socket,
  createServer as createSocketServer,
} from "node:net";
import express, { type ErrorRequestHandler, type Express } from "express";
import type { Backend } from "./backend";
import type { ServerOptions } from "./ServerOptions";
import type { Access } from "./contracts";
import { serveControl } from "./control/control";
import { NextRules } from "./control/nextRules";
import { AnswerWays } from "./control/answerWays";
import { MemoryLog } from "./control/requestLog";
import { serveFiles } from "./files/files";
import { crossOrigin } from "./http/crossOrigin";
import { originOf } from "./http/origin";
import { receiveBody } from "./http/receivedBody";
import { Refusal } from "./http/refusal";
import { checkSignature } from "./http/signature";
import { serveWebApp } from "./http/webApp";
import { createHubs } from "./hubs/hubs";
import { createIdentityProvider } from "./identity/identityProvider";
import { accountEndpoints } from "./rest/account";
import { contentEndpoints } from "./rest/content";
import { deviceEndpoints } from "./rest/devices";
import { Endpoints } from "./rest/endpoints";
import { formEndpoints } from "./rest/forms";
import { libraryEndpoints } from "./rest/library";
import { liveTranslationEndpoints } from "./rest/liveTranslation";
import { organizationEndpoints } from "./rest/organizations";
import { playlistEndpoints } from "./rest/playlists";
import { searchEndpoints } from "./rest/search";
import { signInEndpoints } from "./rest/signIn";
import { mayTranslate } from "./rights";
import { Sessions } from "./sessions";
import { createSpeech } from "./speech/speech";
import { createUtterances } from "./speech/utterances";
import { sampleState } from "./state";
import { SampleTranslations } from "./translations";
import { VerificationCodes } from "./verificationCodes";

export const defaultOptions: Required<ServerOptions> = {
  port: 5080,
  apiToken: "00000000-0000-4000-8000-000000000001",
  control: false,
  extraPhrases: 0,
  webRoot: "dist/web",
  sessionsFile: "",
  onMail: () => {},
};

/** Paths that are never a page of the web app. */
const reserved = /^\/(api|_control|hubs|files|pages|oidc|common|search-v1)(?=\/|$)/i;

/**
 * Turns whatever a handler throws into a JSON answer. A Refusal brings its own status and body, a
 * malformed escape in the address (URIError) is the client's mistake and gives 400, and the rest
 * is logged and gives 500 with an empty object, so no details reach the client.
 */
const sendError: ErrorRequestHandler = (error: unknown, request, response, next) => {
  // The status can't be changed any more once the headers are out. Express's own handler then
  // closes the connection.
  if (response.headersSent) return next(error);
  const known = error instanceof Refusal ? error : undefined;
  const status = known?.status ?? (error instanceof URIError ? 400 : 500);
  if (status === 500) console.error(`${request.method} ${request.path} failed:`, error);
  response.status(status).json(known?.body ?? {});
};

/** Starts the whole server on the loopback addresses. */
export async function startServer(
  given: ServerOptions = {},
): Promise<{ port: number; close(): Promise<void> }> {
  const options = { ...defaultOptions, ...given };
  const state = sampleState(options);
  const sessions = new Sessions(state);
  // Has to happen before the server listens, so that the first request already finds the restored
  // sessions.
  if (existsSync(options.sessionsFile))
    sessions.restore(readFileSync(options.sessionsFile, "utf8"));
  const log = new MemoryLog(options.control);
  const codes = new VerificationCodes(options.onMail);
  const backend: Backend = {
    options,
    state,
    sessions,
    log,
    codes,
    translations: new SampleTranslations(state),
    speech: createSpeech({ tonesOnly: options.control }),
    utterances: createUtterances(),
    identityProvider: createIdentityProvider(),
    nextRules: new NextRules(),
    answerWays: new AnswerWays({ state, sessions, codes }),
  };
  // The hubs get only these two questions instead of the sessions and the state. The user is
  // looked up at each call, so changed rights count at once.
  const access: Access = {
    userIdOf: (accessToken) => sessions.userOf(accessToken)?.id,
    mayTranslate(userId, organizationId) {
      const user = state.users.find((entry) => entry.id === userId);
      return user !== undefined && mayTranslate(state, user, organizationId);
    },
  };

  const app = express();
  app.disable("x-powered-by").disable("etag");
  const server = createServer(app);
  // Longer than clients reuse a connection. Otherwise a request fails if the connection is closed at that moment.
  server.keepAliveTimeout = 65_000;
  const { speech, translations, utterances } = backend;
  // Set after the rest of the backend, because the hubs are made from its parts.
  backend.hubs = createHubs({ access, translations, utterances, speech, log, origin: originOf });

  // Comes first so that every later answer, including errors, carries the headers that let pages
  // of other origins read it.
  app.use(crossOrigin);
  // Added before the log and the rules for next requests, so requests answered here are neither
  // recorded nor affected by those rules. That is also why this path needs its own receiveBody.
  if (options.control) {
    app.use("/_control", receiveBody);
    serveControl(app, backend);
  }
  app.use(log.record, receiveBody, backend.nextRules.apply);
  // Requested at every start of a local build.
  if (!options.control) app.get("/_control/remote-flags", (_, response) => void response.json({}));
  // Stands before the endpoints, so an /api request reaches them only after the signature check.
  app.use("/api", backend.answerWays.apply, checkSignature(options.apiToken));
  serveEndpoints(app, backend);
  backend.hubs.attach(app, server);
  backend.identityProvider.attach(app);
  serveFiles(app, backend);
  // Reached only if nothing above has answered. Without it, an unknown address such as
  // /api/unknown would get the page of the app with status 200. The pattern needs a whole first
  // segment: /files and /files/x match, /filesystem doesn't.
  app.use(reserved, () => {
    throw new Refusal(404);
  });
  app.use(serveWebApp(options.webRoot));
  // Express passes errors only to handlers added later, so this one must stay last.
  app.use(sendError);

  const listening = await listen(server, options.port);
  return {
    port: listening.port,
    async close() {
      if (options.sessionsFile) writeFileSync(options.sessionsFile, sessions.saved());
      backend.hubs?.reset();
      await listening.close();
    },
  };
}

/**
 * Adds every group of endpoints to the same Endpoints object, in the order of the list.
 */
function serveEndpoints(app: Express, backend: Backend): void {
  const api = new Endpoints(app, backend);
  for (const add of [
    contentEndpoints,
    searchEndpoints,
    deviceEndpoints,
    signInEndpoints,
    accountEndpoints,
    organizationEndpoints,
    playlistEndpoints,
    libraryEndpoints,
    liveTranslationEndpoints,
    formEndpoints,
  ])
    add(api, backend);
}

/**
 * "localhost" can mean 127.0.0.1 or ::1. So a second server listens on the other one, and passes its connections on.
 */
async function listen(
  server: Server,
  port: number,
): Promise<{ port: number; close(): Promise<void> }> {
  // Open connections, kept so that closing can end them. Otherwise close() would wait for idle or
  // long-lived ones.
  const sockets = new Set<Socket>();
  server.on("connection", (socket) => {
    sockets.add(socket);
    socket.once("close", () => sockets.delete(socket));
  });
  // The second server speaks no HTTP itself. Its sockets are given to the first one as if they had
  // arrived there, so they are also added to the set above.
  const second = createSocketServer((socket) => server.emit("connection", socket));
  const close = async () => {
    // Both servers stop accepting before the sockets are destroyed, so no new connection slips in
    // between. The promise also resolves for a server that isn't listening, as when the second one
    // couldn't start.
    const closed = [server, second].map(
      (each) => new Promise<void>((resolve) => each.close(() => resolve())),
    );
    for (const socket of sockets) socket.destroy();
    await Promise.all(closed);
  };

  await listenOn(server, port, "127.0.0.1");
  // The actual port. It differs from the requested one if that is 0, which lets the system choose.
  const taken = (server.address() as AddressInfo).port;
  try {
    await listenOn(second, taken, "::1");
  } catch (error) {
    const inUse = (error as NodeJS.ErrnoException).code === "EADDRINUSE";
    if (inUse) await close();
    if (inUse && port === 0) return listen(server, 0);
    if (inUse) throw error;
  }
  return { port: taken, close };
}

function listenOn(server: SocketServer, port: number, host: string): Promise<void> {
  return new Promise((resolve, reject) => {
    server.once("error", reject);
    server.listen(port, host, () => {
      // After a successful start the promise is settled, and a listener left behind would silently
      // swallow the next error.
      server.off("error", reject);
      resolve();
    });
  });
}
