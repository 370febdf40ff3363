import { fetch as begin } from "expo/fetch";
import { wait } from "#/platform/scheduling/wait";
import type { StreamedResponse, PieceReader } from "./types";

/** Undefined when the body is compressed or streamed. */
function lengthOf(headers: Headers): number | undefined {
  const isPacked = (headers.get("Content-Encoding") ?? "identity") !== "identity";
  const length = headers.get("Content-Length");
  return !isPacked && length ? Number(length) : undefined;
}

/**
 * Streams a response, which React Native's own `fetch` can't. Android doesn't report a connection that broke before the
 * first read. So a response that has ended by then must match its length; one without a length is requested again by
 * the usual `fetch`.
 */
export async function fetchStreamed(
  address: string,
  request: RequestInit,
): Promise<StreamedResponse> {
  const headers = { ...(request.headers as Record<string, string>), "Accept-Encoding": "identity" };
  const answer = await begin(address, { ...request, headers } as Parameters<typeof begin>[1]);
  const { ok, status, type } = answer;
  const head = { ok, status, type, headers: answer.headers as unknown as Headers };
  const reader = ok ? answer.body?.getReader() : undefined;
  if (!reader) return { ...head, body: null };

  const length = lengthOf(head.headers);
  let isOver = false;
  reader.closed.then(
    () => (isOver = true),
    () => undefined,
  );
  const first = await reader.read();
  if (length === undefined && !first.done) await wait(0);
  return length === undefined && isOver
    ? fetchWhole(address, request)
    : { ...head, body: { getReader: () => countingReader(reader, first, length) } };
}

function countingReader(
  reader: PieceReader,
  first: Awaited<ReturnType<PieceReader["read"]>>,
  length: number | undefined,
): PieceReader {
  let next: typeof first | undefined = first;
  let received = 0;
  return {
    async read() {
      const piece = next ?? (await reader.read());
      next = undefined;
      received += piece.value?.byteLength ?? 0;
      if (piece.done && length !== undefined && received !== length)
        throw new Error("The answer broke off");
      return piece;
    },
  };
}

async function fetchWhole(address: string, request: RequestInit): Promise<StreamedResponse> {
  const answer = await fetch(address, request);
  const { ok, status, type, headers } = answer;
  const pieces = [new Uint8Array(await answer.arrayBuffer())];
  const read = async () => ({ done: pieces.length === 0, value: pieces.shift() });
  return { ok, status, type, headers, body: { getReader: () => ({ read }) } };
}
