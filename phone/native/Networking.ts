// The native half of XMLHttpRequest, which React Native's own `fetch` uses.
import { randomUUID } from "node:crypto";
import { existsSync, readFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { type BlobPart, readBlob, storeBlob } from "../machine/blobs";
import { request } from "../machine/http";
import { reactModule, type ReactHalf } from "../machine/modules";
import { isIos } from "../machine/phone";

type Headers = [string, string][];
interface Data {
  string?: string;
  base64?: string;
  uri?: string;
  blob?: BlobPart & { type?: string };
  formData?: (Data & { headers: Headers | Record<string, string> })[];
}
interface Query {
  method: string;
  url: string;
  headers: Headers;
  data: Data;
  responseType: "text" | "base64" | "blob";
  incrementalUpdates: boolean;
  timeout: number;
}

const typeOf = (headers: Headers) =>
  headers.find(([name]) => name.toLowerCase() === "content-type")?.[1];

function fileAt(uri: string): Uint8Array {
  const file = fileURLToPath(uri);
  if (!existsSync(file)) throw new Error(`Could not retrieve file for uri ${uri}`);
  return readFileSync(file);
}

/** The bytes to send, and their type if the system sets it. */
function bodyOf(data: Data, headers: Headers): { bytes?: Uint8Array; type?: string } {
  const needType = () => {
    if (!isIos && !typeOf(headers))
      throw new Error("Payload is set but no content-type header specified");
  };
  if (data.blob)
    return {
      bytes: readBlob(data.blob),
      type: typeOf(headers) ?? (data.blob.type || "application/octet-stream"),
    };
  if (data.string !== undefined) {
    needType();
    return { bytes: Buffer.from(data.string) };
  }
  if (data.base64 !== undefined) {
    needType();
    return { bytes: Buffer.from(data.base64, "base64") };
  }
  if (data.uri !== undefined) {
    needType();
    return { bytes: fileAt(data.uri) };
  }
  if (!data.formData) return {};
  const boundary = randomUUID();
  const parts = data.formData.flatMap((part) => {
    const own = Array.isArray(part.headers) ? part.headers : Object.entries(part.headers);
    if (part.string === undefined && part.uri === undefined)
      throw new Error("Unrecognized FormData part.");
    if (part.uri !== undefined && !isIos && !typeOf(own))
      throw new Error("Binary FormData part needs a content-type header.");
    const head = own.map(([name, value]) => `${name}: ${value}\r\n`).join("");
    const bytes = part.uri === undefined ? Buffer.from(part.string ?? "") : fileAt(part.uri);
    return [Buffer.from(`--${boundary}\r\n${head}\r\n`), bytes, Buffer.from("\r\n")];
  });
  return {
    bytes: Buffer.concat([...parts, Buffer.from(`--${boundary}--\r\n`)]),
    type: `multipart/form-data; boundary=${boundary}`,
  };
}

const joined = (headers: Headers) => {
  const all: Record<string, string> = {};
  for (const [name, value] of headers) all[name] = name in all ? `${all[name]}, ${value}` : value;
  return all;
};

reactModule("Networking", ({ emit }: ReactHalf) => {
  const running = new Map<number, () => void>();
  let lastId = 0;

  function send(id: number, query: Query): void {
    const tell = (event: string, ...body: unknown[]) => emit(event, [id, ...body]);
    const fail = (message: string, isTimeout = false) =>
      tell("didCompleteNetworkResponse", message, ...(isTimeout || isIos ? [isTimeout] : []));
    const { responseType, incrementalUpdates } = query;
    const asText = responseType === "text";
    const received: Uint8Array[] = [];
    let receivedBytes = 0;
    let total = -1;
    const decoder = new TextDecoder();

    const deliver = () => {
      const bytes = new Uint8Array(Buffer.concat(received));
      if (responseType === "blob") tell("didReceiveNetworkData", storeBlob(bytes));
      else if (bytes.length > 0 || !isIos)
        tell("didReceiveNetworkData", Buffer.from(bytes).toString(asText ? "utf8" : "base64"));
    };

    let body: ReturnType<typeof bodyOf> = {};
    try {
      if (!/^(get|head)$/i.test(query.method)) body = bodyOf(query.data, query.headers);
    } catch (error) {
      // iOS only logs this error and never responds.
      if (!isIos) setTimeout(() => fail((error as Error).message), 0);
      return;
    }
    const headers = query.headers.filter(
      ([name]) => !body.type || name.toLowerCase() !== "content-type",
    );
    if (body.type) headers.push(["content-type", body.type]);
    running.set(
      id,
      request(
        { method: query.method, url: query.url, headers, body: body.bytes },
        {
          onHead: (head) => {
            const all = joined(head.headers);
            total = Number(
              head.headers.find(([name]) => /^content-length$/i.test(name))?.[1] ?? -1,
            );
            if (body.bytes) tell("didSendNetworkData", body.bytes.length, body.bytes.length);
            tell("didReceiveNetworkResponse", head.status, all, head.url);
          },
          onData: (bytes) => {
            receivedBytes += bytes.length;
            if (incrementalUpdates && asText)
              tell(
                "didReceiveNetworkIncrementalData",
                decoder.decode(bytes, { stream: true }),
                receivedBytes,
                total,
              );
            else received.push(bytes);
            if (incrementalUpdates && !asText)
              tell("didReceiveNetworkDataProgress", receivedBytes, total);
          },
          onEnd: () => {
            running.delete(id);
            if (!(incrementalUpdates && asText)) deliver();
            tell("didCompleteNetworkResponse", null, ...(isIos ? [false] : []));
          },
          onFail: (message, isTimeout) => {
            running.delete(id);
            if (isIos && !(incrementalUpdates && asText)) deliver();
            fail(message, isTimeout);
          },
        },
        query.timeout,
      ),
    );
  }

  const common = {
    addListener: () => {},
    removeListeners: () => {},
    clearCookies: (tell: (had: boolean) => void) => tell(false),
    abortRequest: (id: number) => {
      running.get(id)?.();
      running.delete(id);
    },
  };
  if (isIos)
    return {
      ...common,
      sendRequest: (
        query: Omit<Query, "headers"> & { headers: Record<string, string> },
        tell: (id: number) => void,
      ) => {
        const id = ++lastId;
        setTimeout(() => {
          tell(id);
          send(id, { ...query, headers: Object.entries(query.headers) });
        }, 0);
      },
    };
  return {
    ...common,
    sendRequest: (
      method: string,
      url: string,
      id: number,
      headers: Headers,
      data: Data,
      responseType: Query["responseType"],
      incrementalUpdates: boolean,
      timeout: number,
    ) => send(id, { method, url, headers, data, responseType, incrementalUpdates, timeout }),
  };
});
