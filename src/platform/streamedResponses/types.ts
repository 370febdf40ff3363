/** A response whose body may still be arriving. Reading it rejects when the connection breaks. */
export interface StreamedResponse {
  ok: boolean;
  status: number;
  headers: Headers;
  type: string;
  body: { getReader(): PieceReader } | null;
}

export interface PieceReader {
  read(): Promise<{ done: boolean; value?: Uint8Array<ArrayBuffer> }>;
}
