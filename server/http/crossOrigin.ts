import type { RequestHandler } from "express";

const allowedHeaders = [
  "Api-Version",
  "App-Version",
  "Device-Key",
  "ukey",
  "Authorization",
  "Organization-Id",
  "Live-Translate-Client-Session-Id",
  // Sent by the phone app, which also runs in browsers.
  "Cache-Control",
  "Content-Type",
  "Range",
  "X-Requested-With",
  "X-SignalR-User-Agent",
].join(", ");

/** Needed during development, when the page comes from the bundler's address. */
export const crossOrigin: RequestHandler = (request, response, next) => {
  response.vary("Origin");
  if (request.headers.origin !== undefined)
    response.set("Access-Control-Allow-Origin", request.headers.origin);
  response.set("Access-Control-Allow-Credentials", "true");
  response.set("Access-Control-Expose-Headers", "Content-Range, Accept-Ranges");
  if (request.method !== "OPTIONS") return next();
  response.set("Access-Control-Allow-Methods", "GET, POST, PUT, DELETE");
  response.set("Access-Control-Allow-Headers", allowedHeaders);
  response.status(204).end();
};
