import type { WebSocket as Socket } from "ws";
import { radio } from "../machine/http";
import { appProcess, reactModule, type ReactHalf } from "../machine/modules";
import { isIos } from "../machine/phone";

reactModule("WebSocketModule", ({ emit }: ReactHalf) => {
  // This package is written for Node, and needs what the phone's engine lacks.
  const { WebSocket } = machine.require("ws") as typeof import("ws");
  const sockets = new Map<number, Socket>();

  function send(data: string | Buffer, id: number): void {
    const socket = sockets.get(id);
    if (socket) return void socket.send(data);
    if (isIos) return;
    emit("websocketFailed", { id, message: "client is null" });
    emit("websocketClosed", { id, code: 0, reason: "client is null" });
  }

  return {
    addListener: () => {},
    removeListeners: () => {},
    connect(
      url: string,
      protocols: string[] | null,
      { headers }: { headers?: Record<string, string> },
      id: number,
    ) {
      if (!radio.isOn)
        return void setImmediate(() =>
          emit("websocketFailed", { id, message: "The network is unreachable" }),
        );
      const socket = new WebSocket(url, protocols ?? [], {
        headers,
        ...(!isIos &&
          !headers?.origin && { origin: url.replace(/^ws/, "http").replace(/(?<=\w)\/.*$/, "") }),
      });
      appProcess().onEnd(() => socket.terminate());
      let failed = false;
      // iOS accepts messages for a socket that is still opening. Android only knows it once it is open.
      if (isIos) sockets.set(id, socket);
      socket.on("open", () => {
        sockets.set(id, socket);
        emit("websocketOpen", { id, protocol: socket.protocol });
      });
      socket.on("message", (data: Buffer, isBinary) =>
        emit("websocketMessage", {
          id,
          type: isBinary ? "binary" : "text",
          data: data.toString(isBinary ? "base64" : "utf8"),
        }),
      );
      const fail = (message: string) => {
        if (failed) return;
        failed = true;
        sockets.delete(id);
        emit("websocketFailed", { id, message });
      };
      socket.on("error", (error) => fail(error.message));
      socket.on("close", (code, reason) => {
        // A connection that closes without a close message has failed.
        if (code === 1006) return fail("Socket is not connected");
        sockets.delete(id);
        emit("websocketClosed", {
          id,
          code,
          reason: reason.toString(),
          ...(isIos && { clean: true }),
        });
      });
    },
    send,
    sendBinary: (base64: string, id: number) => send(Buffer.from(base64, "base64"), id),
    ping: (id: number) => sockets.get(id)?.ping(),
    close(code: number, reason: string, id: number) {
      sockets.get(id)?.close(code, reason);
      sockets.delete(id);
    },
  };
});
