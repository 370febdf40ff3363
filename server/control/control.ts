/*
 * Lets tests steer the server through routes under /_control. Each request first has to come from
 * this machine. The handlers then act on parts of the shared backend, such as its state, log,
 * rules and hubs, so a change shows in later ordinary requests until it is replaced, used up or
 * reset. The remote flags are the exception: they live here, in a variable of their own.
 */
import { type Express, type RequestHandler, Router } from "express";
import { addressOf } from "../accounts";
import type { Backend } from "../backend";
import type { NextRule, Utterance } from "../contracts";
import { isLoopbackAddress, isLoopbackOrigin } from "../http/origin";
import { Refusal } from "../http/refusal";
import type { Call } from "../rest/call";
import { Endpoints } from "../rest/endpoints";
import { sampleState } from "../state";
import type { ScriptedText } from "../translations";
import { changeRecord, removeRecord } from "./records";

/**
 * In lower case, as `hubOf` compares them with the lowered name from the path.
 */
const hubNames = ["live-transcription", "hands-free", "linguistics"];

/** Only allows programs on this machine, and no web pages from elsewhere. */
const fromHere: RequestHandler = (request, _response, next) => {
  // A page can reach this machine under a foreign name that leads here, so the address alone isn't
  // enough and the Host counts, too. Programs other than browsers usually send no Origin, which is
  // accepted.
  const { host, origin } = request.headers;
  const allowed =
    isLoopbackAddress(request.socket.remoteAddress) &&
    isLoopbackOrigin(`http://${host}`) &&
    (origin === undefined || isLoopbackOrigin(origin));
  if (!allowed) throw new Refusal(403);
  next();
};

export function serveControl(app: Express, backend: Backend): void {
  const {
    options,
    state,
    sessions,
    codes,
    translations,
    utterances,
    identityProvider,
    log,
    nextRules,
    answerWays,
  } = backend;
  const router = Router();
  const api = new Endpoints(router, backend);
  let remoteFlags: Record<string, unknown> = {};
  app.use("/_control", fromHere, router);

  api.open("POST /reset", () => {
    // Comes before the log is cleared, since closing the hubs adds entries.
    backend.hubs?.reset();
    // Fills the existing object, because the handlers below hold on to it. A new one would leave
    // them with the old data.
    Object.assign(state, sampleState(options));
    for (const part of [
      sessions,
      codes,
      translations,
      identityProvider,
      log,
      nextRules,
      answerWays,
    ])
      part.reset();
    utterances.script(null);
    remoteFlags = {};
  });

  api.open("GET /log", (call) => {
    // The log is already JSON text and is sent as it is. A missing or unreadable number counts as
    // 0, which is where the log starts.
    call.response.type("json").send(log.after(Number(call.query("after") ?? 0) || 0));
  });

  api.open("POST /next", (call) => {
    // Matching calls `toLowerCase` on the path, so a rule needs a text there.
    call.text("path");
    nextRules.add(call.fields as unknown as NextRule);
  });

  api.open("PUT /ways", (call) => answerWays.choose(call.body));

  api.open("PATCH /records/:kind/:id", (call) => {
    const [kind, id] = [call.path("kind"), call.path("id")];
    // Only for a device does a missing body stand for a record without any given members.
    changeRecord(state, kind, id, kind === "devices" && call.body === undefined ? {} : call.fields);
  });
  api.open("DELETE /records/:kind/:id", (call) =>
    removeRecord(state, call.path("kind"), call.path("id")),
  );

  api.open("GET /remote-flags", () => remoteFlags);
  api.open("PATCH /remote-flags", (call) => {
    const merged = Object.entries({ ...remoteFlags, ...call.fields });
    // Only null removes a flag; false and 0 stay.
    remoteFlags = Object.fromEntries(merged.filter(([, value]) => value !== null));
  });

  api.open("POST /tokens", (call) => {
    const userId = call.optionalText("userId");
    // Values of another type are ignored rather than refused, and `expireAccess` only counts if it
    // is exactly true.
    const { accessSeconds, expireAccess, rejectRefresh } = call.fields;
    sessions.setRules(userId, {
      ...(typeof accessSeconds === "number" && { accessSeconds }),
      ...(typeof rejectRefresh === "boolean" && { rejectRefresh }),
    });
    if (expireAccess === true) sessions.expireAccess(userId);
  });

  const emailOf = (call: Call) => {
    const email = call.query("email");
    return email === undefined ? undefined : addressOf(email);
  };
  api.open("GET /codes", (call) => codes.of(emailOf(call)));
  api.open("DELETE /codes", (call) => codes.expire(emailOf(call)));

  api.open("PUT /utterances", (call) => utterances.script(call.body as Utterance[] | null));
  api.open("PUT /texts", (call) => translations.script(call.body as ScriptedText[]));

  api.open("PUT /hubs/ways", (call) => backend.hubs?.behave(call.body));
  const hubOf = (call: Call) => {
    const name = hubNames.find((entry) => entry === call.path("hub").toLowerCase());
    // A server without hubs gives the same 404 as an unknown name. The hubs are read from the
    // backend on each call.
    if (!name || !backend.hubs) throw new Refusal(404);
    return { name, hubs: backend.hubs };
  };
  api.open("POST /hubs/:hub/send", (call) => {
    const { name, hubs } = hubOf(call);
    // Without arguments the event goes out with an empty list; anything else that isn't a list is
    // refused.
    const args = call.fields.arguments ?? [];
    if (!Array.isArray(args)) throw new Refusal(400);
    hubs.send(name, call.text("target"), args);
  });
  api.open("POST /hubs/:hub/answer", (call) => {
    const { name, hubs } = hubOf(call);
    // A result of null is passed on, as only undefined counts as missing.
    const { result, delayMs } = call.fields;
    const error = call.optionalText("error");
    hubs.answerNext(name, {
      target: call.text("target"),
      ...(result !== undefined && { result }),
      ...(error !== undefined && { error }),
      ...(typeof delayMs === "number" && { delayMs }),
    });
  });
  api.open("POST /hubs/:hub/drop", (call) => {
    const { name, hubs } = hubOf(call);
    hubs.drop(name);
  });
}
