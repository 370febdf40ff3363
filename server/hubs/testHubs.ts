import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { HubConnectionBuilder, LogLevel, type HubConnection } from "@microsoft/signalr";
import express from "express";
import { afterEach, beforeEach, vi } from "vitest";
import type { Hubs, LogEntry, Speech, Utterances } from "../contracts";
import { receiveBody } from "../http/receivedBody";
import { createSpeech } from "../speech/speech";
import { createUtterances } from "../speech/utterances";
import { createHubs } from "./hubs";

/** 20 ms of sound each. */
export const loud = Buffer.alloc(640, Buffer.from([0, 4]));
export const silent = Buffer.alloc(640);
/**
 * The frame is repeated and copied into one buffer, so 35 frames make 700 ms of sound.
 */
export const frames = (frame: Buffer, count: number) =>
  Buffer.concat(Array<Buffer>(count).fill(frame));

/** Waits until the check passes. The limit is for busy machines. */
export const soon = (check: () => void) => vi.waitFor(check, 15_000);

interface HubServer {
  hubs: Hubs;
  utterances: Utterances;
  speech: Speech;
  origin: string;
  log: NonNullable<LogEntry["hub"]>[];
  /** How long the translation of a text takes, in milliseconds. */
  slow: Map<string, number>;
  /** The app's own hub client. "anna" may translate for organization 1, "tom" may not. */
  clientFor(hub: string, as?: { token?: string; organization?: string }): HubConnection;
}

/** Everything that the hub sends, as [name, payload]. */
export function eventsOf(client: HubConnection, ...names: string[]): [string, unknown][] {
  // The list keeps growing after it is returned. To start afresh, a test empties it in place,
  // since the handlers hold on to this very array.
  const events: [string, unknown][] = [];
  for (const name of names) client.on(name, (payload) => events.push([name, payload]));
  return events;
}

/** The type and the target of a logged message. */
export const headOf = ({ message }: { message: unknown }) =>
  message as { type?: number; target?: string };

/** The three hubs on a server of their own, fresh for each test. */
export function startHubs(): HubServer {
  // Empty until beforeEach fills it. Read its fields inside a test, not while the tests are being
  // defined.
  const server = {} as HubServer;
  let http: Server;
  let clients: HubConnection[];

  beforeEach(async () => {
    clients = [];
    server.log = [];
    server.slow = new Map();
    server.utterances = createUtterances();
    server.speech = createSpeech({ tonesOnly: true });
    server.hubs = createHubs({
      access: {
        // The token doubles as the user id, and any other token belongs to nobody.
        userIdOf: (token) => (token === "anna" || token === "tom" ? token : undefined),
        mayTranslate: (userId, organizationId) => userId === "anna" && organizationId === "1",
      },
      translations: {
        translate: (text, source, target) => ({
          translatedText: `${text} [${source} ${target}]`,
          accuracyScore: 0.95,
          delayMs: server.slow.get(text),
        }),
        // Only "Hej" gets a language. Other texts have a high score without one.
        detectTextLanguage: (text) =>
          text === "Hej" ? { language: "sv-SE", score: 0.9 } : { score: 0.99 },
        translationCodeOf: (culture) => culture.slice(0, 2),
        exactMatch: () => undefined,
      },
      utterances: server.utterances,
      speech: server.speech,
      log: { add: ({ hub }) => void (hub && server.log.push(hub)) },
      // A function, because the port isn't known until the server listens.
      origin: () => server.origin,
    });
    const app = express().use(receiveBody);
    http = createServer(app);
    server.hubs.attach(app, http);
    // Port 0 lets the system pick a free port, so servers running side by side don't collide.
    await new Promise<void>((done) => http.listen(0, "127.0.0.1", done));
    server.origin = `http://127.0.0.1:${(http.address() as AddressInfo).port}`;
    server.clientFor = (hub, { token = "anna", organization = "1" } = {}) => {
      const client = new HubConnectionBuilder()
        .withUrl(`${server.origin}/hubs/${hub}`, {
          accessTokenFactory: () => token,
          headers: { "Organization-Id": organization },
        })
        .withAutomaticReconnect([0, 50, 50])
        .configureLogging(LogLevel.None)
        .build();
      // Remembered so that afterEach can stop it, even if the test fails.
      clients.push(client);
      return client;
    };
  });

  afterEach(async () => {
    // Clients stop first, or they would try to reconnect once the server drops them.
    await Promise.all(clients.map((client) => client.stop()));
    server.hubs.reset();
    // Closing the server waits for open connections, so idle ones would hold it up if they weren't
    // ended before.
    http.closeAllConnections();
    await new Promise((done) => http.close(done));
  });

  return server;
}
