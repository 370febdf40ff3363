/** An answer of which no more than its head may be here. Reading it fails when it breaks off. */
export interface BegunAnswer {
  ok: boolean;
  status: number;
  headers: Headers;
  type: string;
  body: { getReader(): PieceReader } | null;
}

export interface PieceReader {
  read(): Promise<{ done: boolean; value?: Uint8Array<ArrayBuffer> }>;
}
