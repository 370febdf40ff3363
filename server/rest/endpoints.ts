/*
 * Turns a route such as `GET /api/icon/app` and a handler into an Express route. The three kinds
 * of access build on each other: `translator` goes through `user`, and `user` through `open`. The
 * sign-in is therefore checked before the rights, and both before the handler runs.
 */
import type { RequestHandler, Router } from "express";
import type { Backend } from "../backend";
import type { UserRecord } from "../content/users";
import { Refusal } from "../http/refusal";
import { mayTranslate } from "../rights";
import { Call } from "./call";

type Method = "get" | "post" | "put" | "patch" | "delete";

/** Declares endpoints. A handler's result is sent as JSON; without one the status is 204. */
export class Endpoints {
  constructor(
    private readonly router: Router,
    private readonly backend: Backend,
  ) {}

  open(route: `${Uppercase<Method>} /${string}`, handle: (call: Call) => unknown): void {
    const [method, path] = route.split(" ") as [string, string];
    const answer: RequestHandler = async (request, response) => {
      // Set before the handler runs, because a handler may send the reply itself.
      response.set("Cache-Control", "no-store");
      const result = await handle(new Call(request, response));
      // Nothing is left to do if the handler has already replied, as with `sendText`, or if the
      // connection is gone.
      if (response.headersSent || response.destroyed) return;
      // Only `undefined` means 204; `null` or an empty list is sent as JSON.
      if (result === undefined) response.status(204).end();
      else response.json(result);
    };
    this.router[method.toLowerCase() as Method](path, answer);
  }

  /** For all signed-in users. */
  user(
    route: Parameters<Endpoints["open"]>[0],
    handle: (call: Call, me: UserRecord) => unknown,
  ): void {
    this.open(route, (call) => handle(call, this.userOf(call)));
  }

  translator(route: Parameters<Endpoints["open"]>[0], handle: (call: Call) => unknown): void {
    this.user(route, (call, me) => {
      if (!mayTranslate(this.backend.state, me, call.request.get("Organization-Id")))
        throw new Refusal(403);
      return handle(call);
    });
  }

  userOf(call: Call): UserRecord {
    // 401 means that nobody is signed in, while a signed-in user without the right gets 403.
    const user = this.backend.sessions.userOf(call.accessToken);
    if (!user) throw new Refusal(401);
    return user;
  }
}
