import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { HubClient, type HubSessionHandle } from "./HubClient";
import { UploadStream } from "./UploadStream";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";

class Client extends HubClient {
  speak = (session: HubSessionHandle, speech: UploadStream<string>) =>
    this.send(session, "StreamAudioChunk", speech);
  ask = (session: HubSessionHandle, method: string) =>
    this.inTurn(() => this.invoke(session, method));
}

let connections: ScriptedHubConnection[];
let prepare: (connection: ScriptedHubConnection) => void;
let client: Client;

beforeEach(() => {
  connections = [];
  prepare = () => {};
  client = new Client(async () => {
    const connection = new ScriptedHubConnection();
    prepare(connection);
    connections.push(connection);
    return connection;
  });
});
afterEach(() => void vi.useRealTimers());

const isConnected = (...sessions: HubSessionHandle[]) =>
  sessions.map((session) => client.isSessionConnected(session));

describe("the connection", () => {
  it("is shared within an organization and replaced for another one", async () => {
    const [first, second] = await Promise.all([client.connectToHub(1), client.connectToHub(1)]);
    expect(first).toEqual(second);
    expect(connections).toHaveLength(1);
    const other = await client.connectToHub(2);
    expect(connections.map(({ state }) => state)).toEqual(["Disconnected", "Connected"]);
    expect(isConnected(first, other)).toEqual([false, true]);
    expect(await client.ask(first, "StartSession")).toBeUndefined();
    expect(connections[1]?.sent).toEqual([]);
  });

  it("is replaced at the next call if it can't be started", async () => {
    prepare = (connection) => {
      connection.onStart = () => Promise.reject(new Error("no token"));
      prepare = () => {};
    };
    const failed = client.connectToHub(1);
    const next = client.connectToHub(1);
    await expect(failed).rejects.toThrow("no token");
    expect(isConnected(await next)).toEqual([true]);
  });

  it("keeps its handle while it reconnects, and refuses commands", async () => {
    const session = await client.connectToHub(1);
    connections[0]?.lose();
    expect(await client.ask(session, "StopSession")).toBeUndefined();
    connections[0]?.comeBack();
    expect(await client.ask(session, "StopSession")).toEqual({ answer: undefined });
    expect(connections[0]?.sent).toEqual([["StopSession"]]);
  });

  it("stops waiting on a network that drops all packets", async () => {
    vi.useFakeTimers();
    const never = () => new Promise<never>(() => {});
    prepare = (connection) => {
      connection.onStart = never;
      connection.onStop = never;
    };
    const failed = expect(client.connectToHub(1)).rejects.toThrow("Not done in time");
    const next = client.connectToHub(1);
    await vi.waitFor(() => expect(connections).toHaveLength(1));
    prepare = () => {};
    await vi.advanceTimersByTimeAsync(17_000);
    await failed;
    const session = await next;
    if (connections[1]) connections[1].onSend = never;
    const unanswered = expect(client.ask(session, "StartSession")).rejects.toThrow("in time");
    await vi.advanceTimersByTimeAsync(15_100);
    await unanswered;
  });

  it("closes without waiting for a start or a response", async () => {
    const never = () => new Promise<never>(() => {});
    prepare = (connection) => {
      connection.onStart = never;
      prepare = () => {};
    };
    const started = expect(client.connectToHub(1)).rejects.toThrow("Given up");
    const waiting = expect(client.connectToHub(1)).rejects.toThrow("Given up");
    await vi.waitFor(() => expect(connections).toHaveLength(1));
    await client.disconnectFromHub();
    await Promise.all([started, waiting]);

    const session = await client.connectToHub(1);
    const connection = connections.at(-1)!;
    connection.onSend = never;
    const commands = ["StartSession", "StopSession"].map((method) => client.ask(session, method));
    await client.disconnectFromHub();
    expect(await Promise.all(commands)).toEqual([undefined, undefined]);
    expect(connection.sent).toEqual([["StartSession"], ["StopSession"]]);
  });
});

it("sends all accepted items of a stream, also earlier ones and those after an outage", async () => {
  const session = await client.connectToHub(1);
  const [connection] = connections;
  const speech = new UploadStream<string>();
  expect(speech.next("Good")).toBe(true);
  await client.speak(session, speech);
  expect(speech.next("morning")).toBe(true);
  connection!.lose();
  expect(speech.next("Mrs")).toBe(false);
  expect(await client.speak(session, speech)).toBe(false);
  connection!.comeBack();
  expect(speech.next("Mrs")).toBe(false);
  await client.speak(session, speech);
  expect(speech.next("Mrs")).toBe(true);
  speech.complete();
  expect(speech.next("Smith")).toBe(false);
  expect(connection!.uploads).toEqual([
    ["Good", "morning"],
    ["Mrs", "end"],
  ]);
});

it("distinguishes lost commands from refused ones", async () => {
  const session = await client.connectToHub(1);
  const [connection] = connections;
  connection!.onSend = () => Promise.reject(new Error("not allowed"));
  await expect(client.ask(session, "StartSession")).rejects.toThrow("not allowed");
  connection!.onSend = async () => {
    connection?.lose();
    throw new Error("connection closed");
  };
  expect(await client.ask(session, "StartSession")).toBeUndefined();
});

it("passes on the events of all connections until the listener is removed", async () => {
  const heard: string[] = [];
  const stopHearing = client.addHubConnectionListener("Text", (text) => heard.push(text));
  client.addConnectionLifecycleListener({ onclose: () => heard.push("closed") });
  await client.connectToHub(1);
  connections[0]?.say("Text", "one");
  await client.disconnectFromHub();
  connections[0]?.say("Text", "from a connection that is gone");
  connections[0]?.close();
  await client.connectToHub(1);
  connections[1]?.say("Text", "two");
  stopHearing();
  connections[1]?.say("Text", "unheard");
  expect(heard).toEqual(["one", "closed", "two"]);
  await client.disconnectFromHub(true);
  expect(heard).toEqual(["one", "closed", "two", "closed"]);
  await client.connectToHub(1);
  connections[2]?.close();
  expect(heard).toHaveLength(4);
});
