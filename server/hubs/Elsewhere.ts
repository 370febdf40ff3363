/*
 * Opens a second port on the loopback address and passes its sockets to an existing HTTP server,
 * so the same handlers answer at both. The first invitation opens the port; later ones reuse it
 * and add a token for their guest. Closing forgets the port and the tokens together.
 */
import { randomUUID } from "node:crypto";
import { once } from "node:events";
import type { IncomingMessage, Server } from "node:http";
import { type AddressInfo, createServer, type Server as SocketServer } from "node:net";

/** Another address of the same server, with tokens that are only valid there. */
export class Elsewhere<Guest> {
  private door: SocketServer | undefined;
  private readonly guests = new Map<string, Guest>();

  /** Returns the other address, and a token for it. */
  async invite(server: Server, guest: Guest): Promise<{ origin: string; accessToken: string }> {
    const isNew = !this.door;
    this.door ??= createServer((socket) => server.emit("connection", socket)).unref();
    if (isNew) this.door.listen(0, "127.0.0.1");
    // A second invitation may arrive while the port is still opening, and then waits for the same
    // event.
    if (!this.door.listening) await once(this.door, "listening");
    const accessToken = randomUUID();
    this.guests.set(accessToken, guest);
    return { origin: `http://127.0.0.1:${this.port}`, accessToken };
  }

  hasReceived(request: IncomingMessage): boolean {
    return this.door !== undefined && request.socket.localPort === this.port;
  }

  guestWith(accessToken: string | undefined): Guest | undefined {
    return this.guests.get(accessToken ?? "");
  }

  close(): void {
    this.door?.close();
    this.door = undefined;
    this.guests.clear();
  }

  private get port(): number | undefined {
    return (this.door?.address() as AddressInfo | null | undefined)?.port;
  }
}
