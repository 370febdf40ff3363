// Loaded in advance, since requests are signed with it here.
import "@noble/hashes/sha2.js";
import { vi } from "vitest";
import { sha256 } from "#/platform/crypto";
import { scriptFetch, type Answer } from "./scriptedFetch";

interface HeldRequest {
  path: string;
  body: unknown;
  answer(answer: Answer): Promise<void>;
}

/** The real timer, even if a test uses fake ones. */
const { setTimeout } = globalThis;

/**
 * Waits until requests are sent and answers are processed. Requests are signed one after another, so all earlier ones
 * are done once a signature requested now is there.
 */
export async function settle(): Promise<void> {
  for (let turns = 0; turns < 5; turns += 1) {
    await sha256("");
    await new Promise<void>((resolve) => void setTimeout(resolve));
  }
}

/** For tests: every request waits until the test answers it, in any order. */
export function holdRequests() {
  const held = {
    /** Every request so far, by path and query. */
    requests: [] as string[],
    /** The changes among them: the value in their body, or else their method. */
    changes: [] as unknown[],
    /** Requests that wait for `answer`, oldest first. */
    waiting: [] as HeldRequest[],
    /** If it returns an answer, the request doesn't wait. */
    script: (_path: string): Answer | undefined => undefined,
    /** Resolves once `count` requests wait. */
    async hold(count: number): Promise<HeldRequest[]> {
      await vi.waitFor(() => {
        if (held.waiting.length < count) throw new Error(`Only ${held.waiting.length} wait.`);
      });
      return held.waiting;
    },
    async newest(): Promise<HeldRequest> {
      await settle();
      return held.waiting.at(-1)!;
    },
    count: (part: string) => held.requests.filter((path) => path.includes(part)).length,
    async answer(part: string, answer: Answer): Promise<void> {
      const isAsked = ({ path }: HeldRequest) => path.includes(part);
      await vi.waitFor(() => {
        if (!held.waiting.some(isAsked))
          throw new Error(`Nothing waits for ${part}: ${held.waiting.map(({ path }) => path)}`);
      });
      const [asked] = held.waiting.splice(held.waiting.findIndex(isAsked), 1);
      await asked!.answer(answer);
    },
  };
  // Without the browser's own digest, which signs several requests in any order.
  const { getRandomValues } = globalThis.crypto;
  vi.stubGlobal("crypto", { getRandomValues: getRandomValues.bind(globalThis.crypto) });
  scriptFetch(({ method, path, query, body }) => {
    const asked = path + query;
    held.requests.push(asked);
    if (method !== "GET")
      held.changes.push((body as { value?: string } | undefined)?.value ?? method);
    return (
      held.script(asked) ??
      new Promise<Answer>((resolve) =>
        held.waiting.push({
          path: asked,
          body,
          answer: async (answer) => {
            resolve(answer);
            await settle();
          },
        }),
      )
    );
  });
  return held;
}
