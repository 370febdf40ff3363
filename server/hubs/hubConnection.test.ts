import { Subject } from "@microsoft/signalr";
import { describe, expect, it } from "vitest";
import WebSocket from "ws";
import { eventsOf, headOf, loud, soon, startHubs } from "./testHubs";

const server = startHubs();

describe("a connection", () => {
  // The first case fails on who the user is (401), the other two on what the user may do (403).
  // Negotiation comes first, so `start` itself rejects.
  it("only accepts users who may translate for the organization in the first request", async () => {
    await expect(server.clientFor("hands-free", { token: "nobody" }).start()).rejects.toThrow(
      "401",
    );
    await expect(server.clientFor("hands-free", { token: "tom" }).start()).rejects.toThrow("403");
    await expect(server.clientFor("hands-free", { organization: "" }).start()).rejects.toThrow(
      "403",
    );
  });

  it("can redirect to another address, where the client's own token is invalid", async () => {
    server.hubs.behave(["leadsElsewhere", "takesSmallMessages"]);
    const client = server.clientFor("live-transcription");
    const closed = new Promise((done) => client.onclose(done));
    await client.start();
    expect(await client.invoke("StartSession", {})).toBeNull();
    // The client follows a redirect silently, so the negotiation is repeated by hand to see the
    // address it was given.
    const away = await fetch(`${server.origin}/hubs/hands-free/negotiate`, {
      method: "POST",
      headers: { Authorization: "Bearer anna", "Organization-Id": "1" },
    });
    const { url } = await away.json();
    expect(new URL(url).port).not.toBe(new URL(server.origin).port);
    const asAnna = { method: "POST", headers: { Authorization: "Bearer anna" } };
    expect((await fetch(`${url}/negotiate`, asAnna)).status).toBe(401);

    // The small limit is 32 * 1024 = 32,768 characters for the whole message. 32,000 and the JSON
    // around them still fit, 33,000 do not.
    await client.invoke("StartSession", "x".repeat(32_000));
    // Closing may reject this promise too. The test looks at `closed` instead, and an unhandled
    // rejection would fail the run.
    client.send("StartSession", "x".repeat(33_000)).catch(() => {});
    await closed;
  });

  it("works without a WebSocket, and allows the client to reconnect after closing", async () => {
    // `closesInTime` ends the connection after 10 s and tells the client that it may reconnect,
    // hence the limit of 20 s for this test.
    server.hubs.behave(["hasNoWebSocket", "closesInTime"]);
    const client = server.clientFor("live-transcription");
    await client.start();
    const sound = new Subject<string>();
    const events = eventsOf(client, "RecognizedSpeech");
    await client.send("StreamAudioChunk", sound, "en-US", 1);
    for (let n = 0; n < 60; n++) sound.next(loud.toString("base64"));
    await soon(() => expect(events).toEqual([["RecognizedSpeech", "Where does it hurt?"]]));
    // The closing timer was set when the connection was made, so it still fires. The connection
    // that follows should be an ordinary one.
    server.hubs.behave([]);
    await new Promise((done) => client.onreconnected(done));
    expect(await client.invoke("StartSession", {})).toBeNull();
  }, 20_000);

  // Negotiates as anna whatever `query` says, so another user's token in the query tests a
  // connection token in the wrong hands.
  async function socketFor(hub = "live-transcription", query = "access_token=anna") {
    const headers = { Authorization: "Bearer anna", "Organization-Id": "1" };
    const { connectionToken } = await (
      await fetch(`${server.origin}/hubs/${hub}/negotiate?negotiateVersion=1`, {
        method: "POST",
        headers,
      })
    ).json();
    const socket = new WebSocket(
      `${server.origin.replace("http", "ws")}/hubs/${hub}?id=${connectionToken}&${query}`,
    );
    const received: string[] = [];
    socket.on("message", (data) => received.push(...String(data).split("\u001e").filter(Boolean)));
    const closed = new Promise<void>((done) => socket.on("close", () => done()));
    // With this listener, ws hands over the refused upgrade instead of emitting an error.
    const refused = new Promise<number | undefined>((done) =>
      socket.on("unexpected-response", (_request, response) => done(response.statusCode)),
    );
    const open = new Promise<void>((done) => socket.on("open", done));
    return { socket, received, closed, refused, open, connectionToken };
  }

  it("accepts a connection token once, and only from its user", async () => {
    expect(await (await socketFor("live-transcription", "access_token=tom")).refused).toBe(401);
    const { open, connectionToken, socket } = await socketFor();
    await open;
    const again = new WebSocket(
      `${server.origin.replace("http", "ws")}/hubs/live-transcription?id=${connectionToken}&access_token=anna`,
    );
    // An "error" event without a listener would be thrown.
    again.on("error", () => {});
    expect(
      await new Promise((done) =>
        again.on("unexpected-response", (_request, response) => done(response.statusCode)),
      ),
    ).toBe(404);
    socket.close();
  });

  it("reads messages that share a frame or span several", async () => {
    const { socket, received, open } = await socketFor();
    await open;
    const call = `{"type":1,"target":"StartSession","arguments":["é"],"invocationId":"7"}\u001e`;
    const bytes = Buffer.from(`{"protocol":"json","version":1}\u001e{"type":6}\u001e${call}`);
    // "é" takes two bytes in UTF-8 and `indexOf` counts bytes, so the cut falls in the middle of
    // the character.
    const cut = bytes.indexOf("é") + 1;
    socket.send(bytes.subarray(0, cut));
    socket.send(bytes.subarray(cut));
    await soon(() =>
      expect(received).toEqual(["{}", `{"type":3,"invocationId":"7","result":null}`]),
    );
    // The handshake has no type, and neither the ping nor the handshake's answer `{}` is logged.
    expect(server.log.map((entry) => [entry.direction, headOf(entry).type])).toEqual([
      ["in", undefined],
      ["in", 1],
      ["out", 3],
    ]);
    socket.close();
  });

  const hello = `{"protocol":"json","version":1}\u001e`;
  // Each row gives a name, what is sent as one frame, and the last record expected before closing.
  // With undefined, closing is enough.
  it.each([
    ["another protocol", `{"protocol":"messagepack","version":1}\u001e`, /^\{"error":/],
    ["no handshake", `{"type":6}\u001e`, /^\{"error":/],
    ["broken JSON", `${hello}{"type":1,\u001e`, /"type":7,"error"/],
    ["null", `${hello}null\u001e`, /"type":7,"error"/],
    [
      "an invocation without arguments",
      `${hello}{"type":1,"target":"StartSession"}\u001e`,
      /"type":7,"error"/,
    ],
    [
      "bad Base64",
      `${hello}{"type":1,"target":"StreamAudioChunk","arguments":["en-US"],"streamIds":["0"]}\u001e{"type":2,"invocationId":"0","item":"%%%%"}\u001e`,
      /"type":7,"error"/,
    ],
    ["a huge frame", "x".repeat(17 * 1024 * 1024), undefined],
  ])("closes after %s, and serves the next client", async (_name, sent, answer) => {
    const { socket, received, closed, open } = await socketFor();
    await open;
    socket.send(sent);
    await closed;
    if (answer) expect(received.at(-1)).toMatch(answer);
    const client = server.clientFor("live-transcription");
    await client.start();
    // "constructor" is a property of ordinary objects, so it would be found if methods were looked
    // up in one.
    for (const target of ["constructor", "nothing"])
      await expect(client.invoke(target)).rejects.toThrow("There is no method");
    expect(await client.invoke("StartSession", {})).toBeNull();
  });
});
