// Globals of the phones' engine and of Expo that React Native's types lack. Shared code may use no others.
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

  /** These two only exist in browsers. */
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

  /** On phones the reason isn't passed on, so it is undefined there. */
  interface AbortController {
    abort(reason?: unknown): void;
  }
  interface AbortSignal {
    readonly reason?: unknown;
  }
}

export {};
