// What the phones' engine and Expo give beside React Native's own types. Nothing else may be used in shared code.
declare global {
  const performance: { now(): number };

  class TextEncoder {
    encode(text?: string): Uint8Array<ArrayBuffer>;
  }
  class TextDecoder {
    constructor(label?: string);
    decode(bytes?: ArrayBuffer | ArrayBufferView): string;
  }
  function atob(text: string): string;
  function btoa(bytes: string): string;

  function requestIdleCallback(task: () => void, options?: { timeout: number }): number;
  function cancelIdleCallback(handle: number): void;

  /** Browsers alone have these two. */
  var location: { origin: string; pathname: string; search: string } | undefined;
  namespace Intl {
    const Segmenter:
      | (new (
          locale: undefined,
          options: { granularity: "word" },
        ) => { segment(text: string): Iterable<{ segment: string }> })
      | undefined;
  }

  interface ReadableStream<T> {
    getReader(): { read(): Promise<{ done: boolean; value?: T }>; closed: Promise<void> };
  }

  interface RequestInit {
    cache?: "no-store";
  }

  /** Phones take no reason along: there it is undefined. */
  interface AbortController {
    abort(reason?: unknown): void;
  }
  interface AbortSignal {
    readonly reason?: unknown;
  }
}

export {};
