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
export const frames = (frame: Buffer, count: number) =>
  Buffer.concat(Array<Buffer>(count).fill(frame));

/** Waits until this holds: at once on an idle machine, later on a busy one. */
export const soon = (check: () => void) => vi.waitFor(check, 15_000);

interface World {
  hubs: Hubs;
  utterances: Utterances;
  speech: Speech;
  origin: string;
  log: NonNullable<LogEntry["hub"]>[];
  /** How long the translation of a text takes. */
  slow: Map<string, number>;
  /** The app's own hub client. "anna" may translate for organization 1, "tom" may not. */
  clientFor(hub: string, as?: { token?: string; organization?: string }): HubConnection;
}

/** Everything that the hub sends, as [name, payload]. */
export function eventsOf(client: HubConnection, ...names: string[]): [string, unknown][] {
  const events: [string, unknown][] = [];
  for (const name of names) client.on(name, (payload) => events.push([name, payload]));
  return events;
}

/** The kind and the name of a logged message. */
export const headOf = ({ message }: { message: unknown }) =>
  message as { type?: number; target?: string };

/** The three hubs on a server of their own, fresh for each test. */
export function startHubs(): World {
  const world = {} as World;
  let server: Server;
  let clients: HubConnection[];

  beforeEach(async () => {
    clients = [];
    world.log = [];
    world.slow = new Map();
    world.utterances = createUtterances();
    world.speech = createSpeech({ tonesOnly: true });
    world.hubs = createHubs({
      access: {
        userIdOf: (token) => (token === "anna" || token === "tom" ? token : undefined),
        mayTranslate: (userId, organizationId) => userId === "anna" && organizationId === "1",
      },
      translations: {
        translate: (text, source, target) => ({
          translatedText: `${text} [${source} ${target}]`,
          accuracyScore: 0.95,
          delayMs: world.slow.get(text),
        }),
        detectTextLanguage: (text) =>
          text === "Hej" ? { language: "sv-SE", score: 0.9 } : { score: 0.99 },
        translationCodeOf: (culture) => culture.slice(0, 2),
        exactMatch: () => undefined,
      },
      utterances: world.utterances,
      speech: world.speech,
      log: { add: ({ hub }) => void (hub && world.log.push(hub)) },
      origin: () => world.origin,
    });
    const app = express().use(receiveBody);
    server = createServer(app);
    world.hubs.attach(app, server);
    await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
    world.origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    world.clientFor = (hub, { token = "anna", organization = "1" } = {}) => {
      const client = new HubConnectionBuilder()
        .withUrl(`${world.origin}/hubs/${hub}`, {
          accessTokenFactory: () => token,
          headers: { "Organization-Id": organization },
        })
        .withAutomaticReconnect([0, 50, 50])
        .configureLogging(LogLevel.None)
        .build();
      clients.push(client);
      return client;
    };
  });

  afterEach(async () => {
    await Promise.all(clients.map((client) => client.stop()));
    world.hubs.reset();
    server.closeAllConnections();
    await new Promise((done) => server.close(done));
  });

  return world;
}
