import type { IncomingMessage } from "node:http";

const loopbackNames = ["localhost", "127.0.0.1", "[::1]"];

/** Scheme, host and port as the request reached the server. */
export function originOf(request: IncomingMessage): string {
  const host = request.headers.host ?? "";
  return /^[\w.-]+(:\d+)?$|^\[[\da-f:]+\](:\d+)?$/i.test(host)
    ? `http://${host}`
    : `http://localhost:${request.socket.localPort}`;
}

/** Replaces "{origin}" in sample content by the server's own address. */
export const withOrigin = (text: string, origin: string): string =>
  text.replaceAll("{origin}", origin);

export function isLoopbackAddress(address: string | undefined): boolean {
  return address !== undefined && (/^(::ffff:)?127\./.test(address) || address === "::1");
}

export function isLoopbackOrigin(origin: string): boolean {
  try {
    return loopbackNames.includes(new URL(origin).hostname);
  } catch {
    return false;
  }
}
