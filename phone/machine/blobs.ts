// Binary data that JavaScript refers to by id: responses, and request bodies.
import { randomUUID } from "node:crypto";

const blobs = new Map<string, Uint8Array>();

export interface BlobPart {
  blobId: string;
  offset: number;
  size: number;
}

export function storeBlob(bytes: Uint8Array, blobId: string = randomUUID()): BlobPart {
  blobs.set(blobId, bytes);
  return { blobId, offset: 0, size: bytes.byteLength };
}

export function readBlob({ blobId, offset, size }: BlobPart): Uint8Array {
  const bytes = blobs.get(blobId);
  if (!bytes) throw new Error("The specified blob is invalid");
  // A size of -1 means up to the end. The result is a view of the stored bytes, not a copy: offset
  // 2 and size 3 give bytes 2 to 4, and writing to them changes the blob.
  return size === -1 ? bytes.subarray(offset) : bytes.subarray(offset, offset + size);
}

export const releaseBlob = (blobId: string) => void blobs.delete(blobId);
